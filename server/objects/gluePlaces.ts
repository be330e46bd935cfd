import type { GluePoint } from '../../src/geometry/connectors/ConnectorRouting';
import type { ObjectFields } from './fields';
import { measuredOn } from './measurements';
import { sizeOf } from './places';

/** Where on the unit square a point is measured from. */
const anchorOf = ({ fromAcross, fromDown }: GluePoint) => ({
	x: fromAcross === 'left' ? 0 : fromAcross === 'right' ? 1 : 0.5,
	y: fromDown === 'top' ? 0 : fromDown === 'bottom' ? 1 : 0.5,
});

/** One that keeps its distance lies elsewhere on the square of an object that was sized. */
function gluePointsAfter(
	before: ObjectFields,
	transform: ObjectFields['transform'],
): readonly GluePoint[] | undefined {
	const { gluePoints } = before;
	if (!gluePoints?.some(({ keepsItsDistance }) => keepsItsDistance)) return gluePoints;
	const [was, now] = [sizeOf(before.transform), sizeOf(transform)];
	const held = (share: number) => Math.min(1, Math.max(0, share));
	return gluePoints.map((point) => {
		if (!point.keepsItsDistance) return point;
		const anchor = anchorOf(point);
		return {
			...point,
			x: held(anchor.x + ((point.x - anchor.x) * was.width) / now.width),
			y: held(anchor.y + ((point.y - anchor.y) * was.height) / now.height),
		};
	});
}

/** The object lies elsewhere, and so may its points. */
export function placedAt(fields: ObjectFields, transform: ObjectFields['transform']): Partial<ObjectFields> {
	if (fields.measurement) return measuredOn(fields.measurement, transform);
	const gluePoints = gluePointsAfter(fields, transform);
	return gluePoints === fields.gluePoints ? { transform } : { transform, gluePoints };
}
