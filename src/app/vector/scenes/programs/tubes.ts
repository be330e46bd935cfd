/**
 * The program that paints lines with a width. Each straight piece is a tube that ends flat or in half a sphere. A box is
 * drawn around it, and for each pixel of the box a ray from the eye is put to the tube.
 */

import { header, lightModel } from './lightModel';

/**
 * Each corner goes to the start or the end of the piece and from there 1.5 radii outwards on all
 * three axes, so a radius of 2 gives a margin of 3. The helper axis for the cross product changes
 * when the piece runs nearly along x, since parallel vectors would give a zero vector that can't
 * be normalized. For the same reason start and end must differ. The radius doesn't pass through
 * objectToEye: any scale in that matrix has to be in radiusScale too. The flat outputs are the
 * same at all corners of a box, so the fragment shader gets the exact piece.
 */
export const tubeVertexShader = `${header}
uniform mat4 objectToEye;
uniform mat4 eyeToClip;
uniform float radiusScale;

// Of the box: along the piece, across it, and up from it, each -1 or 1.
in vec3 corner;
in vec3 ownStart;
in vec3 ownEnd;
in float ownRadius;
// 1 where the tube is cut flat.
in vec2 ends;

out vec3 eyePosition;
flat out vec3 pieceStart;
flat out vec3 pieceEnd;
flat out float pieceRadius;
flat out vec2 pieceEnds;

void main() {
	pieceStart = (objectToEye * vec4(ownStart, 1.0)).xyz;
	pieceEnd = (objectToEye * vec4(ownEnd, 1.0)).xyz;
	pieceRadius = ownRadius * radiusScale;
	pieceEnds = ends;
	vec3 along = normalize(pieceEnd - pieceStart);
	vec3 across = normalize(cross(along, abs(along.x) < 0.9 ? vec3(1.0, 0.0, 0.0) : vec3(0.0, 1.0, 0.0)));
	vec3 up = cross(along, across);
	// Larger than the tube, so that its soft border lies inside.
	eyePosition = (corner.x < 0.0 ? pieceStart : pieceEnd)
		+ 1.5 * pieceRadius * (corner.x * along + corner.y * across + corner.z * up);
	gl_Position = eyeToClip * vec4(eyePosition, 1.0);
}
`;

/**
 * Coverage comes from the distance between ray and piece over its change per pixel, and is 0.5
 * right at the edge. A border ray may miss the tube, so it is moved inwards before meetTube: with
 * radius 10 and a distance of 10.2 it moves 1.2, to 9. A ray along the axis makes "a" nearly 0, so
 * only the ends can be hit. Derivatives are undefined after branches that differ between pixels,
 * hence they come before the discard. The border's colour is already multiplied by its coverage,
 * which the blending must expect. Depth is written from the hit, as the box's own depth isn't the
 * tube's.
 */
export const tubeFragmentShader = `${header}${lightModel}
uniform mat4 eyeToClip;
uniform bool perspective;
// What is covered whole is drawn first, then the border over it.
uniform bool fringe;

in vec3 eyePosition;
flat in vec3 pieceStart;
flat in vec3 pieceEnd;
flat in float pieceRadius;
flat in vec2 pieceEnds;

out vec4 result;

// Where a ray meets something, as a distance from its origin: below 0 it doesn't.

float nearer(float one, float other) {
	if (one < 0.0) return other;
	if (other < 0.0) return one;
	return min(one, other);
}

float meetSphere(vec3 origin, vec3 way, vec3 centre) {
	vec3 from = origin - centre;
	float b = dot(way, from);
	float h = b * b - dot(from, from) + pieceRadius * pieceRadius;
	return h < 0.0 ? -1.0 : -b - sqrt(h);
}

float meetPlane(vec3 origin, vec3 way, vec3 centre, vec3 facing) {
	float slope = dot(way, facing);
	return abs(slope) < 1e-9 ? -1.0 : dot(centre - origin, facing) / slope;
}

float meetDisc(vec3 origin, vec3 way, vec3 centre, vec3 facing) {
	float t = meetPlane(origin, way, centre, facing);
	return t >= 0.0 && distance(origin + t * way, centre) <= pieceRadius ? t : -1.0;
}

// "disc" is -1 on the flat start, 1 on the flat end and 0 elsewhere.
float meetTube(vec3 origin, vec3 way, out int disc) {
	vec3 axis = pieceEnd - pieceStart;
	vec3 from = origin - pieceStart;
	float size = dot(axis, axis);
	float slope = dot(axis, way);
	float a = size - slope * slope;
	float side = -1.0;
	if (a > 1e-9 * size) {
		float start = dot(axis, from);
		float b = size * dot(way, from) - start * slope;
		float c = size * dot(from, from) - start * start - pieceRadius * pieceRadius * size;
		float h = b * b - a * c;
		if (h >= 0.0) {
			float t = (-b - sqrt(h)) / a;
			float along = start + t * slope;
			if (along > 0.0 && along < size) side = t;
		}
	}
	vec3 facing = axis / sqrt(size);
	bool flatStart = pieceEnds.x > 0.5;
	bool flatEnd = pieceEnds.y > 0.5;
	float atStart = flatStart ? meetDisc(origin, way, pieceStart, -facing) : meetSphere(origin, way, pieceStart);
	float atEnd = flatEnd ? meetDisc(origin, way, pieceEnd, facing) : meetSphere(origin, way, pieceEnd);
	float hit = nearer(side, nearer(atStart, atEnd));
	disc = 0;
	if (hit >= 0.0 && hit == atStart && flatStart) disc = -1;
	else if (hit >= 0.0 && hit == atEnd && flatEnd) disc = 1;
	return hit;
}

float softly(float inside, float change) {
	return clamp(inside / max(change, 1e-6) + 0.5, 0.0, 1.0);
}

void main() {
	vec3 axis = pieceEnd - pieceStart;
	float size = dot(axis, axis);
	float axisLength = sqrt(size);
	vec3 facing = axis / axisLength;
	bool flatStart = pieceEnds.x > 0.5;
	bool flatEnd = pieceEnds.y > 0.5;

	vec3 origin = vec3(0.0);
	vec3 way = normalize(eyePosition);
	if (!perspective) {
		// In front of the piece, wherever that is.
		origin = vec3(eyePosition.xy, max(pieceStart.z, pieceEnd.z) + 2.0 * pieceRadius);
		way = vec3(0.0, 0.0, -1.0);
	}

	// The points of the piece and of the ray that are nearest to each other.
	vec3 toStart = pieceStart - origin;
	float slope = dot(axis, way);
	float below = size - slope * slope;
	float s = below > 1e-9 * size ? (slope * dot(way, toStart) - dot(axis, toStart)) / below : 0.0;
	float beyond = -1e9;
	if (flatStart) beyond = max(beyond, -s * axisLength);
	if (flatEnd) beyond = max(beyond, (s - 1.0) * axisLength);
	if (!((s < 0.0 && flatStart) || (s > 1.0 && flatEnd))) s = clamp(s, 0.0, 1.0);
	vec3 ofPiece = pieceStart + s * axis;
	vec3 ofRay = origin + dot(ofPiece - origin, way) * way;

	// How much of the pixel is covered. All changes from pixel to pixel are taken before a branch.
	float apart = distance(ofRay, ofPiece);
	float covered = softly(pieceRadius - apart, fwidth(apart));
	float cut = softly(-beyond, fwidth(beyond));
	if (flatStart || flatEnd) covered *= cut;
	float startAt = meetPlane(origin, way, pieceStart, -facing);
	float endAt = meetPlane(origin, way, pieceEnd, facing);
	float fromStart = startAt < 0.0 ? 1e9 : distance(origin + startAt * way, pieceStart);
	float fromEnd = endAt < 0.0 ? 1e9 : distance(origin + endAt * way, pieceEnd);
	float startCovered = softly(pieceRadius - fromStart, fwidth(fromStart));
	float endCovered = softly(pieceRadius - fromEnd, fwidth(fromEnd));
	if (!flatStart) startCovered = 0.0;
	if (!flatEnd) endCovered = 0.0;
	covered = max(covered, max(startCovered, endCovered));
	if (fringe ? covered <= 0.0 || covered >= 1.0 : covered < 1.0) discard;

	// The border is lit as the tube is just inside it.
	float move = max(apart - 0.9 * pieceRadius, 0.0);
	vec3 moved = apart > 0.0 ? origin + (ofPiece - ofRay) * (move / apart) : origin;
	int disc;
	float t = meetTube(moved, way, disc);
	if (t < 0.0) {
		moved = origin;
		t = meetTube(moved, way, disc);
	}
	if (t < 0.0 && max(startCovered, endCovered) > 0.0) {
		disc = startCovered >= endCovered ? -1 : 1;
		t = disc < 0 ? startAt : endAt;
	}
	if (t < 0.0) discard;
	vec3 hit = moved + t * way;
	vec3 normal = disc == 0
		? hit - (pieceStart + clamp(dot(hit - pieceStart, axis) / size, 0.0, 1.0) * axis)
		: float(disc) * axis;
	vec4 place = eyeToClip * vec4(hit, 1.0);
	gl_FragDepth = place.z / place.w * 0.5 + 0.5;
	vec3 color = litColor(normal, materialColor);
	result = fringe ? vec4(color * covered, covered) : vec4(color, 1.0);
}
`;
