/** How a scene lights what is in it: part of each program that paints one. */

/** What more lights a scene has is left out. */
export const maximumLights = 8;

/**
 * The numbers are written into the shader text and compared with the uniform shadeMode. In
 * litColor only Draft is told apart; the other three modes run through the same sum.
 */
export const ShadeMode = { Flat: 0, Phong: 1, Smooth: 2, Draft: 3 } as const;

/**
 * The version line has to be the very first text of a shader, so nothing may go before this. A
 * float has no default precision in a fragment shader, and uniforms such as eyeToClip, which both
 * tube shaders declare, must have the same precision in both.
 */
export const header = `#version 300 es
precision highp float;
precision highp int;
`;

/**
 * The normal may have any length, as litColor divides by it; one of length 0 gets only emission
 * and ambient. Light directions are used as they come, so they must have length 1: at facing 0.5,
 * a white light adds 0.4 to a diffuse of 0.8.
 */
export const lightModel = `
uniform vec3 ambient;
uniform int lightCount;
// From what is lit towards the light, as the camera sees it.
uniform vec3 lightDirection[${maximumLights}];
uniform vec3 lightColor[${maximumLights}];
uniform bool lightSpecular[${maximumLights}];
uniform vec3 materialColor;
uniform vec3 materialSpecular;
uniform vec3 materialEmission;
uniform float specularIntensity;
uniform int shadeMode;
uniform int fillKind;
// Whether the light falls on the texture.
uniform bool modulate;
uniform bool twoSidedLighting;

vec3 litColor(vec3 normal, vec3 diffuse) {
	if (shadeMode == ${ShadeMode.Draft}) return diffuse;
	vec3 sum = materialEmission + ambient * diffuse;
	float size = length(normal);
	if (size == 0.0) return clamp(sum, 0.0, 1.0);
	vec3 n = normal / size;
	for (int i = 0; i < ${maximumLights}; i++) {
		if (i >= lightCount) break;
		float facing = dot(lightDirection[i], n);
		if (facing <= 0.0) continue;
		sum += lightColor[i] * diffuse * facing;
		if (!lightSpecular[i]) continue;
		float shine = dot(normalize(lightDirection[i] + vec3(0.0, 0.0, 1.0)), n);
		if (shine > 0.0) sum += materialSpecular * pow(shine, specularIntensity);
	}
	return clamp(sum, 0.0, 1.0);
}
`;
