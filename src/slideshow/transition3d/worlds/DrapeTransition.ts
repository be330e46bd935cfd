/** The next slide rolls down over the last one. */

import { project, WorldTransition } from './WorldTransition';

/** Only along its height the sheet bends. */
const ROWS = 192;
const ATTRIBUTES = [['a_texCoord', 2]] as const;

/** Of the roll. */
const RADIUS = 0.12;

export class DrapeTransition extends WorldTransition {
	/**
	 * Corners of the bending strip alone, 192 rows of 6, so 1152. It stays 0 until initBuffers has
	 * run.
	 */
	private sheetCorners = 0;

	/**
	 * At time 0 flatTo is 1.18, above the slide's top edge at 1, so the whole sheet is curled up
	 * out of view. At time 1 it is -1, the bottom edge, and nothing is curled. The slight growth
	 * of z with the angle keeps the turns of the roll from coinciding.
	 */
	override getVertexShader(): string {
		return `#version 300 es
precision highp float;
in vec2 a_texCoord;
uniform float time;
uniform float isSheet;
out vec2 v_texCoord;
out float v_light;
${project}
const float radius = ${RADIUS};
void main() {
	v_texCoord = a_texCoord;
	v_light = 1.0;
	vec3 place = vec3((2.0 * a_texCoord.x - 1.0) * aspect, 1.0 - 2.0 * a_texCoord.y, 0.0);
	// So far the sheet lies flat. Behind that it is rolled up.
	float flatTo = 1.0 + 1.5 * radius - time * (2.0 + 1.5 * radius);
	float rolled = flatTo - place.y;
	if (isSheet > 0.5 && rolled > 0.0) {
		float angle = rolled / radius;
		place.y = flatTo - radius * sin(angle);
		place.z = radius * (1.0 - cos(angle)) * (1.0 + 0.02 * angle);
		v_light = cos(angle);
	}
	gl_Position = project(place);
}
`;
	}

	/**
	 * The sign of v_light tells the side: 1 shows the slide at full brightness, -1 a grey of 0.85.
	 */
	override getFragmentShader(): string {
		return `#version 300 es
precision mediump float;
uniform sampler2D slideTexture;
in vec2 v_texCoord;
in float v_light;
out vec4 outColor;
void main() {
	vec3 color = texture(slideTexture, v_texCoord).rgb;
	// The back is that of paper.
	outColor = vec4(v_light < 0.0 ? vec3(0.55 - 0.3 * v_light) : color * (0.55 + 0.45 * v_light), 1.0);
}
`;
	}

	override initBuffers(): void {
		// The first pair is one quad for the flat slide. The sheet needs many rows because it can
		// bend only at their edges.
		const rows = [[0, 1], ...Array.from({ length: ROWS }, (_, row) => [row / ROWS, (row + 1) / ROWS])];
		const mesh = rows.flatMap(([top, bottom]) => [0, top, 0, bottom, 1, top, 1, top, 0, bottom, 1, bottom]);
		this.sheetCorners = this.uploadMesh(new Float32Array(mesh), ATTRIBUTES) - 6;
	}

	protected override drawFlat(): void {
		this.setNumber('isSheet', 0);
		this.bindSlide(this.leavingSlide);
		this.gl.drawArrays(this.gl.TRIANGLES, 0, 6);
	}

	protected override drawMoving(): void {
		this.setNumber('isSheet', 1);
		this.bindSlide(this.enteringSlide);
		// Starts at 6 to skip the flat quad.
		this.gl.drawArrays(this.gl.TRIANGLES, 6, this.sheetCorners);
	}
}
