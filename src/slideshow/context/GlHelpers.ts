/** What programs of the graphics card have in common that change the colours of pictures. */

/**
 * Where on the way from one colour to another a colour lies nearest: 0 at the first, 1 at the second.
 * The colours are four channels, premultiplied.
 */
const nearestPointOnSegment = `
float nearestPointOnSegment(vec4 from, vec4 to, vec4 color) {
	vec4 way = to - from;
	return clamp(dot(color - from, way) / dot(way, way), 0.0, 1.0);
}
`;

/**
 * Gives an object's line and fill other colours. All between the two, as at the edges of letters, turns into what lies
 * between the new ones; any other colour stays. The program has the four uniforms.
 */
const computeColor = `
vec4 computeColor(vec4 color) {
	if (fromLineColor == toLineColor && fromFillColor == toFillColor) return color;
	vec4 way = fromFillColor - fromLineColor;
	if (dot(way, way) < 1e-6) {
		// At the edges they let something through.
		return distance(color, fromFillColor * color.a) < 0.01 ? toFillColor * color.a : color;
	}
	float t = nearestPointOnSegment(fromLineColor, fromFillColor, color);
	if (distance(color, fromLineColor + t * way) >= 0.01) return color;
	return toLineColor + t * (toFillColor - toLineColor);
}
`;

export const GlHelpers = { nearestPointOnSegment, computeColor };
