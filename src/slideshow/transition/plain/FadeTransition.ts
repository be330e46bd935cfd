/** One slide fades into the other, or through black or white. */

import { Transition2d } from '../Transition2d';
import { TransitionSubType } from '../types';

/**
 * Only the shader depends on the kind of fade, so the choice is made once, when its source is
 * built.
 */
export class FadeTransition extends Transition2d {
	override getFragmentShader(): string {
		const { transitionSubtype, fadeColor } = this.transitionFilterInfo;
		// The listed subtypes mix the two slides directly. Whatever is not listed goes through a
		// colour.
		const isThroughColor = ![
			TransitionSubType.CROSSFADE,
			TransitionSubType.MORPH,
			TransitionSubType.MORPHBYWORD,
			TransitionSubType.MORPHBYCHARACTER,
		].includes(transitionSubtype as never);
		// White needs both FADEOVERCOLOR and six f's in either case. Another colour falls back to
		// black.
		const isWhite = transitionSubtype === TransitionSubType.FADEOVERCOLOR && /^#f{6}$/i.test(fadeColor);
		const between = isWhite ? 'vec4(1.0)' : 'vec4(0.0, 0.0, 0.0, 1.0)';
		// At 0.25 the leaving slide is half way to the colour; at 0.5 both formulas give the pure
		// colour, so there is no jump.
		return `#version 300 es
precision mediump float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform float time;
in vec2 v_texCoord;
out vec4 outColor;
void main() {
	vec4 leaving = texture(leavingSlideTexture, v_texCoord);
	vec4 entering = texture(enteringSlideTexture, v_texCoord);
	outColor = ${
		isThroughColor
			? `time < 0.5 ? mix(leaving, ${between}, time * 2.0) : mix(${between}, entering, time * 2.0 - 1.0)`
			: 'mix(leaving, entering, smoothstep(0.0, 1.0, time))'
	};
}
`;
	}
}
