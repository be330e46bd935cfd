/*
 * Gives the check a page of two boxes and six connectors and compares what it logs, line by line.
 * The distance by which it judges the ends of a run is then tested alone.
 */
import { expect, test, vi } from 'vitest';
import { between, box, joining, page } from '../../geometry/connectors/connectors.fixture';
import type { VectorEntry } from '../../protocol/vectors/pages';
import type { Stroke } from '../../protocol/vectors/primitives';
import { checkAgainstTheEngine, offTheLine } from './connectorCheck';

const drawn = (id: number, path: string, more: Partial<VectorEntry> = {}): VectorEntry => ({
	id,
	routing: between,
	primitives: [{ type: 'polygonStroke', path } as Stroke],
	...more,
});

test('the log tells where connectors run otherwise than the engine has drawn them', () => {
	const log = vi.spyOn(console, 'log').mockImplementation(() => {});
	// Ends are measured against the routed line, so a drawn run that is shortened along it is 0
	// off. A bend exactly 4 off still passes, one 4.1 off doesn't. Connector 8 has no primitives,
	// so there is no run to compare and it gets no line.
	checkAgainstTheEngine(
		page(
			box(1, 0, 0),
			box(2, 3000, 0),
			// Shorter by its arrow heads.
			drawn(3, 'M1100 500H2900', { routing: joining, tiedToAtStart: 1, tiedToAtEnd: 2 }),
			drawn(4, 'M0 0H504V500H1000'),
			drawn(5, 'M0 0H504.1V500H1000'),
			drawn(6, 'M0 0L1000 500'),
			drawn(7, 'M0 0H1000', { routing: { ...between, trackUserDefined: true } }),
			{ id: 8, routing: between },
		),
	);
	const lines = log.mock.calls.map(([line]) => line);
	log.mockRestore();
	const routed = 'routed [[0,0],[500,0],[500,500],[1000,500]]';
	expect(lines).toEqual([
		'ROUTEPROBE id=3 kind=ortho engine=2 routed=2 worst=0.0',
		'ROUTEPROBE id=4 kind=ortho engine=4 routed=4 worst=4.0',
		'ROUTEPROBE id=5 kind=ortho engine=4 routed=4 worst=4.1 MISMATCH',
		`ROUTEPROBE engine [[0,0],[504,0],[504,500],[1000,500]] ${routed}`,
		'ROUTEPROBE id=6 kind=ortho engine=2 routed=4 worst=count MISMATCH',
		`ROUTEPROBE engine [[0,0],[1000,500]] ${routed}`,
		'ROUTEPROBE id=7 kept, the run was set from outside',
	]);
});

test('a distance from a line, also from one without length', () => {
	const start = { x: 0, y: 0 };
	expect(offTheLine({ x: 5, y: 3 }, start, { x: 10, y: 0 })).toBe(3);
	// Equal ends give no direction to measure from, so the distance to that point counts: the root
	// of 9 + 16.
	expect(offTheLine({ x: 3, y: 4 }, start, start)).toBe(5);
});
