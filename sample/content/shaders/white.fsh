precision highp float;

uniform sampler2D u_texture;

varying vec4 v_color;
varying vec2 v_texCoord;

// Colours come multiplied by their alpha, so white is the alpha in all four.
void main() {
    gl_FragColor = vec4(texture2D(u_texture, v_texCoord).a * v_color.a);
}
