/** Black until the slide is there. An object that comes so isn't there until the end, one that goes stays until then. */

import { Transition2d } from '../Transition2d';

export class CutTransition extends Transition2d {
	override getFragmentShader(): string {
		const before = this.transitionFilterInfo.isModeIn ? '0.0' : '1.0';
		const ofObject = `texture(enteringSlideTexture, v_texCoord) * alpha * (time < 1.0 ? ${before} : 1.0 - ${before})`;
		const ofSlide = 'time < 1.0 ? vec4(0.0, 0.0, 0.0, 1.0) : texture(enteringSlideTexture, v_texCoord)';
		return `#version 300 es
precision mediump float;
uniform sampler2D enteringSlideTexture;
uniform float time;
uniform float alpha;
in vec2 v_texCoord;
out vec4 outColor;
void main() {
	outColor = ${this.leavingSlide ? ofSlide : ofObject};
}
`;
	}
}
