"""The answers to all requests, by the requests' ids. The user id in front is read already.

An answer returns the reply's fields. It raises Refused before it has changed anything."""

from answers import base, battles, camp, events, fighters, guild, login, mails, quests, shops, stages, store, tutorials

SUBJECTS = (login, stages, fighters, base, shops, store, tutorials, mails, events, quests, battles, camp, guild)
ANSWERS = {id: answer for subject in SUBJECTS for id, answer in subject.ANSWERS.items()}
