/** The program that paints faces and hairlines. */

import { header, lightModel, ShadeMode } from './lightModel';
import { ramp, textures } from './textures';

/**
 * Indices of a face's corners, from which the vertex shader's text is made: the inputs
 * `faceCorner0` to `faceCorner3` with their normals, and the two arrays that gather them. The
 * loops and array sizes in both shaders are written out as 4, so a longer list here would not be
 * enough to support more corners. These eight inputs and the four before them take twelve
 * attributes, of the sixteen that WebGL 2 guarantees.
 */
const corners = [0, 1, 2, 3];

/**
 * Light is worked out here for each corner, except with Phong shading, where the fragment shader
 * does it for each pixel. For a whole face every vertex computes the light and place of all four
 * corners, so the flat outputs agree whichever vertex supplies them. Places are divided by w
 * because the fragment shader compares them with `viewPoint.xy / viewPoint.z`, whose z holds w.
 * The final shift is multiplied by w, so that after the division it is the same at any distance:
 * 0.001 for `towardsTheEye` takes 0.001 off the depth.
 */
export const vertexShader = `${header}${lightModel}
uniform mat4 objectToEye;
uniform mat4 eyeToClip;
// Hairlines lie a little before the faces whose edges they are.
uniform float towardsTheEye;

in vec3 position;
in vec3 normal;
in vec2 textureCoordinate;
// With smooth shading: 4 where the face has four corners, and all of them.
in float faceCorners;
${corners.map((k) => `in vec3 faceCorner${k};\nin vec3 faceNormal${k};`).join('\n')}

out vec3 eyeNormal;
out vec3 lit;
out vec3 litBack;
out vec2 texturePoint;
centroid out vec2 texturePointInside;
// Clip x, y and w; 1 where the light runs over the whole face and not over each of its triangles.
out vec4 viewPoint;
flat out vec4 wholeCorners[2];
flat out vec4 wholeLit[3];
flat out vec4 wholeLitBack[3];

vec3 litBehind(vec3 towards, vec3 diffuse, vec3 front) {
	return twoSidedLighting ? litColor(-towards, diffuse) : front;
}

void main() {
	mat3 turn = mat3(objectToEye);
	mat4 toClip = eyeToClip * objectToEye;
	eyeNormal = turn * normal;
	texturePoint = textureCoordinate;
	texturePointInside = textureCoordinate;
	// A texture takes its light as white does.
	vec3 diffuse = fillKind != 0 && modulate && shadeMode != ${ShadeMode.Draft} ? vec3(1.0) : materialColor;
	bool isLitHere = shadeMode != ${ShadeMode.Phong};
	lit = isLitHere ? litColor(eyeNormal, diffuse) : vec3(0.0);
	litBack = isLitHere ? litBehind(eyeNormal, diffuse, lit) : lit;
	gl_Position = toClip * vec4(position, 1.0);

	bool isWhole = faceCorners > 3.5 && shadeMode == ${ShadeMode.Smooth};
	viewPoint = vec4(gl_Position.xyw, isWhole ? 1.0 : 0.0);
	vec2 places[4] = vec2[4](vec2(0.0), vec2(0.0), vec2(0.0), vec2(0.0));
	vec3 front[4] = vec3[4](vec3(0.0), vec3(0.0), vec3(0.0), vec3(0.0));
	vec3 back[4] = front;
	if (isWhole) {
		vec3 cornersOfFace[4] = vec3[4](${corners.map((k) => `faceCorner${k}`).join(', ')});
		vec3 normalsOfFace[4] = vec3[4](${corners.map((k) => `faceNormal${k}`).join(', ')});
		for (int k = 0; k < 4; k++) {
			vec3 towards = turn * normalsOfFace[k];
			front[k] = litColor(towards, diffuse);
			back[k] = litBehind(towards, diffuse, front[k]);
			vec4 place = toClip * vec4(cornersOfFace[k], 1.0);
			places[k] = place.xy / place.w;
		}
	}
	wholeCorners[0] = vec4(places[0], places[1]);
	wholeCorners[1] = vec4(places[2], places[3]);
	for (int channel = 0; channel < 3; channel++) {
		wholeLit[channel] = vec4(front[0][channel], front[1][channel], front[2][channel], front[3][channel]);
		wholeLitBack[channel] = vec4(back[0][channel], back[1][channel], back[2][channel], back[3][channel]);
	}

	gl_Position.z -= towardsTheEye * gl_Position.w;
}
`;

/**
 * Opacity is settled before light, so discarded pixels write no depth. `pictureCut` 1 and 2 split
 * at 254.5 / 255, so each pixel that is left falls to exactly one of them. In `wholeFaceLight`
 * level edges are skipped, as they would divide by zero; with edges crossed at -0.5 and 0.5, a
 * pixel at 0.25 takes three quarters of the right light. If no edge is crossed, the triangle's own
 * light stays. The grey weights add up to 256, so white stays white. The result is multiplied by
 * its opacity, as the blending in `paint` expects: 0.8 at half opacity becomes 0.4.
 */
export const fragmentShader = `${header}${lightModel}${textures}${ramp('gradient')}${ramp('alpha')}
uniform bool hasAlphaGradient;
uniform float fillOpacity;
// 1: only what is opaque. 2: only the rest.
uniform int pictureCut;
uniform bool luminance;

in vec3 eyeNormal;
in vec3 lit;
in vec3 litBack;
in vec2 texturePoint;
centroid in vec2 texturePointInside;
in vec4 viewPoint;
flat in vec4 wholeCorners[2];
flat in vec4 wholeLit[3];
flat in vec4 wholeLitBack[3];

out vec4 result;

float greyOf(vec3 color) {
	return dot(color, vec3(77.0, 151.0, 28.0) / 256.0);
}

// From edge to edge of the face along the pixel's row, so that its two triangles show no seam.
vec3 wholeFaceLight(vec3 ofTriangle, vec4 light[3]) {
	vec2 point = viewPoint.xy / viewPoint.z;
	vec2 places[4] = vec2[4](wholeCorners[0].xy, wholeCorners[0].zw, wholeCorners[1].xy, wholeCorners[1].zw);
	float left = 1e30;
	float right = -1e30;
	vec3 leftLight = ofTriangle;
	vec3 rightLight = ofTriangle;
	for (int k = 0; k < 4; k++) {
		int next = (k + 1) % 4;
		vec2 from = places[k];
		vec2 to = places[next];
		if (from.y == to.y || point.y < min(from.y, to.y) || point.y > max(from.y, to.y)) continue;
		float share = (point.y - from.y) / (to.y - from.y);
		float x = mix(from.x, to.x, share);
		vec3 color = mix(
			vec3(light[0][k], light[1][k], light[2][k]),
			vec3(light[0][next], light[1][next], light[2][next]),
			share
		);
		if (x < left) {
			left = x;
			leftLight = color;
		}
		if (x > right) {
			right = x;
			rightLight = color;
		}
	}
	if (right < left) return ofTriangle;
	if (right == left) return leftLight;
	return mix(leftLight, rightLight, clamp((point.x - left) / (right - left), 0.0, 1.0));
}

void main() {
	// Taken before any branch: all pixels of a block have to come by here.
	vec2 inPicture = (texturePoint - pictureRange.xy) / pictureRange.zw;
	vec2 changeAcross = dFdx(inPicture);
	vec2 changeDown = dFdy(inPicture);

	vec3 color = materialColor;
	float opacity = 1.0;
	if (fillKind == 1) color = gradientColorAt(texturePoint);
	else if (fillKind == 2) {
		float covered = hatchCovered(texturePoint);
		color = hatchBackground ? mix(materialColor, hatchColor, covered) : hatchColor;
		if (!hatchBackground) opacity = covered;
	} else if (fillKind == 3) {
		vec4 inside = pictureAt(texturePointInside, changeAcross, changeDown);
		color = inside.rgb;
		opacity = inside.a;
	}
	if (hasAlphaGradient) opacity *= 1.0 - greyOf(alphaColorAt(texturePoint));
	opacity *= fillOpacity;
	if (opacity <= 0.0) discard;
	bool isOpaque = opacity >= 254.5 / 255.0;
	if ((pictureCut == 1 && !isOpaque) || (pictureCut == 2 && isOpaque)) discard;

	bool isBehind = twoSidedLighting && !gl_FrontFacing;
	vec3 towards = isBehind ? -eyeNormal : eyeNormal;
	vec3 light = isBehind ? litBack : lit;
	if (viewPoint.w > 0.5) light = isBehind ? wholeFaceLight(light, wholeLitBack) : wholeFaceLight(light, wholeLit);

	vec3 shown = color;
	if (fillKind == 0) shown = shadeMode == ${ShadeMode.Phong} ? litColor(towards, materialColor) : light;
	else if (modulate) shown = shadeMode == ${ShadeMode.Phong} ? litColor(towards, color) : color * light;
	if (luminance) shown = vec3(greyOf(shown));
	result = vec4(shown * opacity, opacity);
}
`;
