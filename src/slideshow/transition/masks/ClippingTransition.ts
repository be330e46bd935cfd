/** The new picture shows through a mask that grows: bars, a wheel, an iris, and more. */

import { GlHelpers } from '../../context/GlHelpers';
import { Transition2d } from '../Transition2d';
import { maskHelpersOf, maskShaderOf } from './maskShaders';
import { sweepOf } from './sweep';

/**
 * Uniforms for recolouring an object. They are declared, one vec4 each, when there is no leaving
 * slide.
 */
const colors = ['fromFillColor', 'toFillColor', 'fromLineColor', 'toLineColor'];

export class ClippingTransition extends Transition2d {
	override getFragmentShader(): string {
		// The leaving slide decides which shader is written: with one, the mask chooses between
		// two textures; without, between the recoloured object and transparency.
		const { transitionFilterInfo: info, leavingSlide } = this;
		// Direction and mode are settled here as text in the shader, so a change to the info after
		// prepare has no effect on it.
		const { isForward, isInverted, isIsotropic } = sweepOf(info);
		const forObject = `uniform float alpha;
${colors.map((name) => `uniform vec4 ${name};`).join('\n')}
${GlHelpers.nearestPointOnSegment}${GlHelpers.computeColor}`;
		const entering = 'texture(enteringSlideTexture, v_texCoord)';
		return `#version 300 es
precision highp float;
uniform sampler2D leavingSlideTexture;
uniform sampler2D enteringSlideTexture;
uniform float time;
in vec2 v_texCoord;
out vec4 outColor;
${leavingSlide ? '' : forObject}${maskHelpersOf(info)}
void main() {
	float p = ${isForward ? 'time' : '1.0 - time'};
	vec2 uv = (v_texCoord - 0.5) * ${isIsotropic ? this.isotropicScale() : 'vec2(1.0)'} + 0.5;
	vec2 fromMiddle = abs(uv - 0.5);
	bool isNew = (${maskShaderOf(info) ?? 'true'}) != ${isInverted};
	outColor = isNew ? ${
		leavingSlide
			? `${entering} : texture(leavingSlideTexture, v_texCoord)`
			: `computeColor(${entering}) * alpha : vec4(0.0)`
	};
}
`;
	}

	/** The mask is as wide as it is high. */
	private isotropicScale(): string {
		// The longer side keeps the scale 1 and the shorter gets less: 1600 by 900 gives
		// vec2(1.000000, 0.562500), and uv.y then runs from 0.21875 to 0.78125. The size is
		// written into the shader as it is when the shader is made.
		const { width, height } = this.context.canvas;
		const longer = Math.max(width, height);
		return `vec2(${(width / longer).toFixed(6)}, ${(height / longer).toFixed(6)})`;
	}
}
