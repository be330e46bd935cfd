/** The colour of a texture at a point of it: part of the program that paints faces. */

/** What more colours a gradient has is left out. */
export const maximumStops = 16;

/** Two gradients may lie on a face: one of colours, and one that makes it transparent. */
export function ramp(name: string): string {
	// GLSL wants functions declared before they are called, so the text of textures must stand
	// before this one, which calls gradientPlace and rampColor. The name begins each identifier:
	// ramp('fill') gives fillColorAt and its uniforms, and two ramps in one program need different
	// names. The arrays have a fixed size, and StopCount says how many entries count. The matrix
	// takes a point of the face into the gradient's own space, where gradientPlace measures.
	return `
uniform int ${name}Style;
uniform mat3 ${name}Back;
uniform float ${name}Aspect;
uniform int ${name}Steps;
uniform int ${name}StopCount;
uniform float ${name}Offsets[${maximumStops}];
uniform vec3 ${name}Colors[${maximumStops}];

vec3 ${name}ColorAt(vec2 point) {
	float place = gradientPlace((${name}Back * vec3(point, 1.0)).xy, ${name}Style, ${name}Aspect);
	return rampColor(place, ${name}Steps, ${name}StopCount, ${name}Offsets, ${name}Colors);
}
`;
}

/**
 * Offsets must ascend, as rampColor takes the first stop at or after the place. With 4 bands, a
 * local place of 0.6 becomes floor(2.4) / 3, or 0.67, so the first and last bands have the pure
 * colours. In style 3 with aspect 2, the point (1, 0) lies at 1 - 0.5 = 0.5. Hatch lines multiply
 * what they leave bare: two that each cover half make 0.75. A tiled picture jumps where it
 * repeats, so textureGrad gets the changes from outside; taken from the wrapped place they would
 * be huge at each seam. Negative places are mirrored only to find odd tiles: -0.5 in a tile of
 * size 1 becomes 1.5, which is odd.
 */
export const textures = `
// Where a point of the gradient's own space lies between its first colour and its last.
float gradientPlace(vec2 u, int style, float aspect) {
	vec2 size = abs(u);
	if (style == 0) return clamp(u.y, 0.0, 1.0);
	if (style == 1) return min(size.y, 1.0);
	if (style <= 3) {
		if (max(size.x, size.y) > 1.0) return 0.0;
		if (style == 2) return 1.0 - length(u);
		if (aspect > 1.0) return 1.0 - length(vec2(u.x / aspect, u.y));
		return aspect > 0.0 ? 1.0 - length(vec2(u.x, u.y * aspect)) : 1.0;
	}
	if (max(size.x, size.y) >= 1.0) return 0.0;
	if (style == 5 && aspect > 1.0) size.x = (size.x - 1.0) * aspect + 1.0;
	else if (style == 5 && aspect > 0.0) size.y = (size.y - 1.0) / aspect + 1.0;
	return 1.0 - max(size.x, size.y);
}

vec3 rampColor(float place, int steps, int count, float offsets[${maximumStops}], vec3 colors[${maximumStops}]) {
	if (count <= 1 || place < offsets[0]) return colors[0];
	for (int k = 1; k < ${maximumStops}; k++) {
		if (k >= count) break;
		if (offsets[k] < place) continue;
		float span = offsets[k] - offsets[k - 1];
		if (span <= 0.0) return colors[k];
		float local = (place - offsets[k - 1]) / span;
		if (steps > 0) {
			vec3 difference = abs(colors[k] - colors[k - 1]);
			// More bands than this can't be told apart.
			float most = floor(max(difference.r, max(difference.g, difference.b)) * 127.5 + 0.5);
			float bands = max(1.0, min(float(steps), most));
			if (bands > 1.0) local = min(1.0, floor(local * bands) / (bands - 1.0));
		}
		return mix(colors[k - 1], colors[k], local);
	}
	return colors[count - 1];
}

uniform int hatchSets;
uniform vec3 hatchRows[3];
uniform vec3 hatchColor;
uniform bool hatchBackground;

// The share of a pixel that is on a line.
float hatchCovered(vec2 point) {
	float bare = 1.0;
	for (int i = 0; i < 3; i++) {
		if (i >= hatchSets) break;
		float v = dot(hatchRows[i], vec3(point, 1.0));
		float per = max(fwidth(v), 1e-6);
		float line = clamp(1.0 - abs(v - round(v)) / per, 0.0, 1.0);
		// Lines that lie too close to be told apart are a tone.
		line = mix(line, min(per, 1.0), smoothstep(0.25, 0.5, per));
		bare *= 1.0 - line;
	}
	return 1.0 - bare;
}

uniform sampler2D picture;
uniform vec4 pictureRange;
uniform bool pictureTiled;
uniform vec2 pictureOffset;

// The changes are those from pixel to pixel, of the place in the picture before it is repeated.
vec4 pictureAt(vec2 point, vec2 changeAcross, vec2 changeDown) {
	vec2 size = pictureRange.zw;
	vec2 q = point - pictureRange.xy;
	if (pictureTiled) {
		vec2 tile = vec2(q.x < 0.0 ? size.x - q.x : q.x, q.y < 0.0 ? size.y - q.y : q.y);
		bvec2 isOdd = greaterThan(mod(floor(tile / size), 2.0), vec2(0.5));
		if (pictureOffset.x != 0.0) q.x += isOdd.y ? pictureOffset.x * size.x : 0.0;
		else if (pictureOffset.y != 0.0) q.y += isOdd.x ? pictureOffset.y * size.y : 0.0;
		q -= size * floor(q / size);
	} else {
		vec2 reach = size / 1000.0;
		if (any(lessThan(q, -reach)) || any(greaterThan(q, size + reach))) return vec4(0.0);
		q = clamp(q, vec2(0.0), size);
	}
	return textureGrad(picture, q / size, changeAcross, changeDown);
}
`;
