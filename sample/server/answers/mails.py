"""The mailbox."""

from belongings import owned
from design import ALL_MONEY, Amounts
from fields import Fields, Request, success
from messages import RequestId
from records import add_mails
from rewards import Rewards
from session import Session


def refresh(session: Session, request: Request) -> Fields:
    return add_mails(success(), session.account.mails)


def take(session: Session, request: Request) -> Fields:
    mail = owned(session.account.mails, request.u64())
    session.account.mails.remove(mail)
    return give(session, mail.rewards, success())


def take_all(session: Session, request: Request) -> Fields:
    account = session.account
    uids = dict.fromkeys(request.u64() for _ in range(request.u16()))  # each once
    taken = [owned(account.mails, uid) for uid in uids]
    account.mails = [mail for mail in account.mails if mail not in taken]
    reply = success().u16(len(taken)).u64(*[mail.uid for mail in taken])
    return give(session, [reward for mail in taken for reward in mail.rewards], reply)


def give(session: Session, rewards: Amounts, reply: Fields) -> Fields:
    return Rewards(session, rewards, reply).money(*ALL_MONEY).experience().items().gear().buildings().end()


ANSWERS = {
    RequestId.MailRefresh: refresh,
    RequestId.MailRecvReward: take,
    RequestId.MailRecvRewardAll: take_all,
}
