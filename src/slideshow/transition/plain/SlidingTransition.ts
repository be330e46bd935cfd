/** A slide slides in, or out, or both: the push, the cover and the uncover. */

import { Transition2d } from '../Transition2d';
import type { TransitionParameters } from '../TransitionParameters';
import { TransitionSubType } from '../types';

/** In which direction it moves; the texture's rows run down. */
const ways = new Map<TransitionSubType, string>([
	[TransitionSubType.FROMLEFT, 'vec2(1.0, 0.0)'],
	[TransitionSubType.FROMRIGHT, 'vec2(-1.0, 0.0)'],
	[TransitionSubType.FROMTOP, 'vec2(0.0, 1.0)'],
]);
/**
 * Stands in for a subtype that the map lacks.
 */
const UP = 'vec2(0.0, -1.0)';

export class SlidingTransition extends Transition2d {
	constructor(
		parameters: TransitionParameters,
		private readonly moving: 'entering' | 'leaving' | 'both',
	) {
		super(parameters);
	}

	override getFragmentShader(): string {
		const { moving, transitionFilterInfo } = this;
		// A slide moves along the way when its texture is read against it. From the left at 0.25,
		// x = 0.1 on the canvas reads the entering slide at 0.85, while x = 0.5 gives 1.25, which
		// is off the slide.
		const entering = moving === 'leaving' ? 'v_texCoord' : 'v_texCoord + way * (1.0 - time)';
		const leaving = moving === 'entering' ? 'v_texCoord' : 'v_texCoord - way * time';
		// The slide that moves alone lies on top, and the resting one shows where the other isn't.
		// When both move, the entering one is asked first, and the leaving one fills what remains.
		const isEntering = moving === 'leaving' ? '!isInside(leaving)' : 'isInside(entering)';
		return `#version 300 es
precision highp float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform float time;
in vec2 v_texCoord;
out vec4 outColor;
const vec2 way = ${ways.get(transitionFilterInfo.transitionSubtype) ?? UP};
bool isInside(vec2 place) {
	return all(greaterThan(place, vec2(0.0))) && all(lessThan(place, vec2(1.0)));
}
void main() {
	vec2 entering = ${entering};
	vec2 leaving = ${leaving};
	outColor = ${isEntering} ? texture(enteringSlideTexture, entering) : texture(leavingSlideTexture, leaving);
}
`;
	}
}
