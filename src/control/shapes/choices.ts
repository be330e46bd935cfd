/** What the galleries offer: each drawing object by the command that makes it, with its name and its picture. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { _ } from '../../core/translate';
import { outlines } from '../../geometry/shapes/outlines';

export interface Choice {
	/** Without its ".vyx:". */
	command: string;
	name: string;
	/** As data of an SVG path in a square of 100 by 100. */
	path: string;
	/** What is painted in it, where that isn't the same. */
	area?: string;
}

export interface ChoiceGroup {
	/**
	 * Empty for a group that gets no title.
	 */
	name: string;
	/**
	 * In the order of the gallery, which fills its rows one after the other.
	 */
	choices: Choice[];
}

/**
 * Asks for the labels of presentations, whatever document is open.
 */
const labelOf = (command: string) => _VYX(`.vyx:${command}`, 'presentation');

// --- Shapes

const groupNames: Readonly<Record<string, () => string>> = {
	// Functions, so that a name is translated when the gallery is built and not when this module
	// loads.
	BasicShapes: () => _('Basic Shapes'),
	SymbolShapes: () => _('Symbols'),
	ArrowShapes: () => _('Block Arrows'),
	StarShapes: () => _('Stars'),
	CalloutShapes: () => _('Callouts'),
	FlowChartShapes: () => _('Flowchart'),
};

/**
 * Each group in `outlines` needs its entry in `groupNames`: without one the call throws, and the
 * gallery doesn't open.
 */
export function shapeGroups(): ChoiceGroup[] {
	return Object.entries(outlines).map(([group, shapes]) => ({
		name: groupNames[group](),
		choices: Object.entries(shapes).map(([shape, path]) => {
			const command = `${group}.${shape}`;
			// With `area` equal to `path`, `pictureOf` paints it as the body of a shape and not as
			// the end of a line.
			return { command, name: labelOf(command), path, area: path };
		}),
	}));
}

// --- Lines

type End = 'arrow' | 'circle' | 'square';

/** At the origin, and pointing to the right. */
const ends: Record<End, [x: number, y: number][]> = {
	arrow: [
		[8, 0],
		[-16, -11],
		[-16, 11],
	],
	// Small enough for nobody to see its corners.
	circle: Array.from({ length: 12 }, (_, at) => [
		9 * Math.cos((at * Math.PI) / 6),
		9 * Math.sin((at * Math.PI) / 6),
	]),
	square: [
		[-8, -8],
		[8, -8],
		[8, 8],
		[-8, 8],
	],
};

/** A line from the left to the right, with the degrees at which it comes to its ends. */
interface Run {
	path: string;
	/**
	 * Where the line begins, with the direction out of it there: 0 is right, 90 is down, as y
	 * grows downwards. A line that sets off to the right thus has 180 here.
	 */
	from: [x: number, y: number, degrees: number];
	to: [x: number, y: number, degrees: number];
}

/**
 * Turns the outline of an end by the degrees, then moves it to the point. An arrow at [88, 18, 0]
 * has its tip at 88 + 8 and its back corners at 88 - 16, which gives "M96 18L72 7L72 29Z".
 */
function endOf(end: End | undefined, [x, y, degrees]: Run['to']): string {
	if (!end) return '';
	const [cos, sin] = [Math.cos((degrees * Math.PI) / 180), Math.sin((degrees * Math.PI) / 180)];
	const points = ends[end].map(([ahead, aside]) =>
		[x + ahead * cos - aside * sin, y + ahead * sin + aside * cos].map(Math.round).join(' '),
	);
	// Closed and with its own "M", so that the ends of both sides can be joined into one path.
	return `M${points.join('L')}Z`;
}

/**
 * Without any end the area is empty, and `pictureOf` then draws the line alone.
 */
function lineChoice(command: string, name: string, run: Run, start?: End, end?: End): Choice {
	return { command, name, path: run.path, area: endOf(start, run.from) + endOf(end, run.to) };
}

/**
 * Rises from the lower left, so its start points down to the left (135) and its end up to the
 * right (-45).
 */
const slope: Run = { path: 'M12 88L88 12', from: [12, 88, 135], to: [88, 12, -45] };

/**
 * Ten choices, which fill two rows of the five columns in `galleries`.
 */
export function lines(): Choice[] {
	const line = (...[command, name, start, end]: [string, string, End?, End?]) =>
		lineChoice(command, name, slope, start, end);
	return [
		line('Line', _('Line')),
		{ command: 'Line_Diagonal', name: _('Line (45°)'), path: 'M12 88L88 12M12 88H88', area: '' },
		line('LineArrowEnd', _('Line Ends with Arrow'), undefined, 'arrow'),
		line('LineArrowStart', _('Line Starts with Arrow'), 'arrow'),
		line('LineArrows', _('Line with Arrows'), 'arrow', 'arrow'),
		line('LineArrowCircle', _('Line with Arrow/Circle'), 'arrow', 'circle'),
		line('LineCircleArrow', _('Line with Circle/Arrow'), 'circle', 'arrow'),
		line('LineArrowSquare', _('Line with Arrow/Square'), 'arrow', 'square'),
		line('LineSquareArrow', _('Line with Square/Arrow'), 'square', 'arrow'),
		{
			command: 'MeasureLine',
			name: _('Dimension Line'),
			path: 'M10 30V70M90 30V70M10 50H90',
			area: endOf('arrow', [18, 50, 180]) + endOf('arrow', [82, 50, 0]),
		},
	];
}

// --- Connectors

const connectorRuns = (): [family: string, name: string, Run][] => [
	['Connector', _('Connector'), { path: 'M12 82H50V18H88', from: [12, 82, 180], to: [88, 18, 0] }],
	['ConnectorLine', _('Straight Connector'), slope],
	[
		'ConnectorCurve',
		_('Curved Connector'),
		{ path: 'M12 82C65 82 35 18 88 18', from: [12, 82, 180], to: [88, 18, 0] },
	],
	[
		'ConnectorLines',
		_('Line Connector'),
		{ path: 'M12 82H30L70 18H88', from: [12, 82, 180], to: [88, 18, 0] },
	],
];

/**
 * "{0}" is where the connector's name goes. The seven endings match the seven columns of the
 * gallery; with another number of them, the families would no longer have a row each.
 */
const connectorEnds = (): [ending: string, name: string, start?: End, end?: End][] => [
	['', '{0}'],
	['ArrowStart', _('{0} Starts with Arrow'), 'arrow'],
	['ArrowEnd', _('{0} Ends with Arrow'), undefined, 'arrow'],
	['Arrows', _('{0} with Arrows'), 'arrow', 'arrow'],
	['CircleStart', _('{0} Starts with Circle'), 'circle'],
	['CircleEnd', _('{0} Ends with Circle'), undefined, 'circle'],
	['Circles', _('{0} with Circles'), 'circle', 'circle'],
];

/**
 * Goes through the endings within each family, to keep a family together. "ConnectorCurve" and
 * "ArrowEnd" make the command "ConnectorCurveArrowEnd"; the empty ending leaves the family's own
 * command.
 */
export function connectors(): Choice[] {
	return connectorRuns().flatMap(([family, name, run]) =>
		connectorEnds().map(([ending, text, start, end]) =>
			lineChoice(family + ending, text.replace('{0}', name), run, start, end),
		),
	);
}

// --- Drawn by hand

export function curves(): Choice[] {
	// These outlines stay open, without a "Z": `both` adds it for the filled one.
	const polygon = 'M10 80L30 15L60 45L90 20L75 88';
	const steps = 'M10 85V50L45 15H90V60L65 85';
	const curve = 'M10 75C15 -10 55 0 52 45S85 95 90 25';
	const freehand = 'M8 60C20 10 38 20 34 45S45 90 58 55S75 15 92 40C96 60 80 85 62 88';
	// Gives the open drawing first, then the filled one, which is the same path closed and
	// painted. `command` is that of the filled one, `open` that of the other.
	const both = (command: string, name: string, filledName: string, path: string, open: string): Choice[] => [
		{ command: open, name, path, area: '' },
		{ command, name: filledName, path: `${path}Z`, area: `${path}Z` },
	];
	return [
		...both('BezierFill', _('Curve'), _('Curve, Filled'), curve, 'Bezier_Unfilled'),
		...both('Polygon', _('Polygon'), _('Polygon, Filled'), polygon, 'Polygon_Unfilled'),
		...both(
			'Polygon_Diagonal',
			_('Polygon (45°)'),
			_('Polygon (45°), Filled'),
			steps,
			'Polygon_Diagonal_Unfilled',
		),
		...both('Freeline', _('Freeform Line'), _('Freeform Line, Filled'), freehand, 'Freeline_Unfilled'),
	];
}
