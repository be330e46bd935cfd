/** Both slides move as the teeth of two combs: every other one to the other side. */

import { Transition2d } from '../Transition2d';
import { TransitionSubType } from '../types';

export class CombTransition extends Transition2d {
	override getFragmentShader(): string {
		// Any other subtype gives level teeth that move sideways.
		const isVertical = this.transitionFilterInfo.transitionSubtype === TransitionSubType.COMBVERTICAL;
		// The first axis tells which tooth a pixel is in, the second is the one it moves along.
		const [across, along] = isVertical ? ['x', 'y'] : ['y', 'x'];
		// With eased at 0.25, an even tooth shows the new slide's last quarter in its first
		// quarter, and behind it the old slide moved on by 0.25. Odd teeth mirror this from the
		// far end.
		return `#version 300 es
precision highp float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform float time;
in vec2 v_texCoord;
out vec4 outColor;
const float teeth = 20.0;
void main() {
	float eased = smoothstep(0.0, 1.0, time);
	bool isEven = mod(floor(v_texCoord.${across} * teeth), 2.0) < 0.5;
	float along = v_texCoord.${along};
	vec2 place = v_texCoord;
	place.${along} = fract(along + (isEven ? 1.0 - eased : eased - 1.0));
	bool isEntering = (isEven ? along : 1.0 - along) < eased;
	outColor = isEntering ? texture(enteringSlideTexture, place) : texture(leavingSlideTexture, place);
}
`;
	}
}
