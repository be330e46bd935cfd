/** What new objects are made of, by the names of the commands that make them, without ".vyx:". */

import type { ConnectorRouting, ConnectorTie } from '../../../src/geometry/connectors/ConnectorRouting';
import { tieNumbered } from '../../../src/geometry/connectors/ties';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { mapped, type PathPolygon } from '../../../src/geometry/paths/PathGeometry';
import type { Range2D } from '../../../src/geometry/Range2D';
import { ellipse } from '../../../src/geometry/shapes/pieces';
import { shapeNames } from '../../../src/geometry/shapes/shapeOutline';
import type { XY } from '../../../src/geometry/XY';
import type { FormControlKind } from '../../../src/protocol/vectors/formControls';
import type { CaptionValues } from '../../../src/protocol/vectors/pages';
import type { LineEndValues, LineValues, MatrixValues } from '../../../src/protocol/vectors/primitives';
import type { ObjectFields, TextFields } from '../fields';
import { measuredBetween, newMeasurement } from '../measurements';
import { alongPath } from '../paths';

/** Where it is drawn, in twips of the page: in a box, which a line crosses from its start to its end, or along a path. */
export interface DrawnPlace {
	box: Range2D;
	start?: XY;
	end?: XY;
	path?: readonly PathPolygon[];
	/** A text box there was only clicked: it is as wide as its text. */
	isClicked?: boolean;
	/** In which lengths are written on it. */
	language?: string;
	/** What the ends of a connector hold on to. */
	ties?: readonly [start: DrawnTie, end: DrawnTie];
}

interface DrawnTie {
	/** 0 for a free end. */
	objectId: number;
	glueIndex: number;
}

/** The look of new shapes. */
const FILL = { color: '#729FCF' };
const LINE: LineValues = { color: '#3465A4', width: 0 };

/** The text of a shape stands in its middle. */
export const shapeText: TextFields = {
	paragraphs: ['<p alignment=center>'],
	insets: [142, 71, 142, 71],
	anchor: 'middle',
};
export const cellText: TextFields = { paragraphs: [''], insets: [142, 71, 142, 71] };
const boxText: TextFields = { ...cellText, grows: 'down' };

/** Twips, of a text box that nobody has drawn out. It is as high as its text. */
const TEXT_WIDTH = 4800;

/** These stay as wide as they are high while they are drawn out. */
const evenShapes = new Set(['quadrat', 'round-quadrat', 'circle'].map((name) => `BasicShapes.${name}`));
export const isEven = (command: string): boolean => evenShapes.has(command);

/** Twips, of objects that nobody has drawn out. */
export function usualSize(command: string): { width: number; height: number } {
	if (command === 'InsertObjectChart') return { width: 7200, height: 4500 };
	if (command === 'Text') return { width: TEXT_WIDTH, height: 1 };
	return { width: isEven(command) ? 2400 : 3600, height: 2400 };
}

type Make = (place: DrawnPlace) => ObjectFields;

const ontoBox = ({ minX, minY, width, height }: Range2D): MatrixValues => [width, 0, 0, height, minX, minY];

const makeShape =
	(shape: string): Make =>
	({ box }) => ({
		kind: 'shape',
		shape,
		transform: ontoBox(box),
		fill: FILL,
		line: LINE,
		text: shapeText,
	});

/** Its tail leads down to the left, out of the box that was drawn. */
const makeCaption =
	(caption: CaptionValues): Make =>
	(place) => {
		const { minX, maxY, width, height } = place.box;
		const end = { x: minX - width * 0.3, y: maxY + height * 0.4 };
		return { ...makeShape('BasicShapes.rectangle')(place), caption: { ...caption, end } };
	};

const makeText: Make = ({ box, isClicked }) => ({
	kind: 'text',
	transform: ontoBox(box),
	text: isClicked ? { ...boxText, grows: 'both' } : boxText,
});

/** Its letters run from top to bottom. */
const makeVerticalText: Make = ({ box: { minY, maxX, width, height } }) => ({
	kind: 'text',
	transform: [0, height, -width, 0, maxX, minY],
	text: boxText,
});

const makeChart: Make = ({ box }) => ({
	kind: 'chart',
	transform: ontoBox(box),
	fill: { color: '#FFFFFF' },
	chart: {
		labels: ['Row 1', 'Row 2', 'Row 3', 'Row 4'],
		series: [
			{ name: 'Column 1', values: [9.1, 2.4, 3.1, 4.3] },
			{ name: 'Column 2', values: [3.2, 8.8, 1.5, 9.02] },
		],
		hasLegend: true,
		hasGrid: true,
	},
});

// --- Lines

/** At the origin, and pointing up. */
const ends = {
	Arrow: { path: 'M0 0L100 300H-100Z', width: 200, consumed: 240 },
	Circle: { path: ellipse(0, 0, 100), width: 200, consumed: 50 },
	Square: { path: 'M-100 -100H100V100H-100Z', width: 200, consumed: 50 },
} satisfies Record<string, LineEndValues>;

type End = keyof typeof ends;

const lines: Record<string, [start?: End, end?: End]> = {
	Line: [],
	Line_Diagonal: [],
	LineArrowStart: ['Arrow'],
	LineArrowEnd: [undefined, 'Arrow'],
	LineArrows: ['Arrow', 'Arrow'],
	LineArrowCircle: ['Arrow', 'Circle'],
	LineCircleArrow: ['Circle', 'Arrow'],
	LineArrowSquare: ['Arrow', 'Square'],
	LineSquareArrow: ['Square', 'Arrow'],
};

const lineWith = ([start, end]: [start?: End, end?: End]): LineValues => ({
	...LINE,
	...(start && { lineStart: ends[start] }),
	...(end && { lineEnd: ends[end] }),
});

const makeMeasurement: Make = ({
	box,
	start = { x: box.minX, y: box.minY },
	end = { x: box.maxX, y: box.minY },
	language = '',
}) => ({
	kind: 'line',
	transform: measuredBetween(start, end),
	measurement: newMeasurement(language),
	line: lineWith(['Arrow', 'Arrow']),
});

const makeLine =
	(heads: [start?: End, end?: End]): Make =>
	({ box, start = { x: box.minX, y: box.maxY }, end = { x: box.maxX, y: box.minY } }) => ({
		kind: 'line',
		...alongPath([{ points: [start, end] }]),
		line: lineWith(heads),
	});

// --- Connectors

const connectorKinds: [family: string, kind: ConnectorRouting['kind']][] = [
	['Connector', 'ortho'],
	['ConnectorLine', 'one'],
	['ConnectorCurve', 'bezier'],
	['ConnectorLines', 'three'],
];

const connectorEnds: Record<string, [start?: End, end?: End]> = {
	'': [],
	ArrowStart: ['Arrow'],
	ArrowEnd: [undefined, 'Arrow'],
	Arrows: ['Arrow', 'Arrow'],
	CircleStart: ['Circle'],
	CircleEnd: [undefined, 'Circle'],
	Circles: ['Circle', 'Circle'],
};

/** Twips that new connectors keep from the objects at their ends. */
const DISTANCE = 283;

const makeConnector =
	(kind: ConnectorRouting['kind'], heads: [start?: End, end?: End]): Make =>
	({ box, start = { x: box.minX, y: box.minY }, end = { x: box.maxX, y: box.maxY }, ties = [] }) => {
		const [atStart, atEnd] = ties;
		const tieOf = (tie: DrawnTie | undefined, place: XY): ConnectorTie => ({
			...(tie?.objectId && tieNumbered(tie.glueIndex)),
			...place,
		});
		return {
			kind: 'connector',
			routing: {
				kind,
				tieAtStart: tieOf(atStart, start),
				tieAtEnd: tieOf(atEnd, end),
				lineDeltas: [],
				nodeDistances: [DISTANCE, DISTANCE, DISTANCE, DISTANCE],
				againstSnapRectangles: true,
			},
			tiedToAtStart: atStart?.objectId || undefined,
			tiedToAtEnd: atEnd?.objectId || undefined,
			line: lineWith(heads),
		};
	};

const connectors = connectorKinds.flatMap(([family, kind]) =>
	Object.entries(connectorEnds).map(
		([ending, heads]) => [family + ending, makeConnector(kind, heads)] as const,
	),
);

// --- Drawn by hand

/** A zigzag, for who has drawn nothing. */
const zigzag: PathPolygon[] = [
	{
		points: [
			{ x: 0, y: 1 },
			{ x: 0.4, y: 0 },
			{ x: 0.6, y: 0.8 },
			{ x: 1, y: 0.2 },
		],
	},
];

const makePath =
	(isFilled: boolean): Make =>
	({ box, path }) => {
		const onto = Matrix2D.fromRange(box);
		const drawn = path ?? zigzag.map((polygon) => mapped(polygon, onto));
		return {
			kind: isFilled ? 'shape' : 'line',
			...alongPath(drawn.map((polygon) => ({ ...polygon, closed: isFilled }))),
			line: LINE,
			...(isFilled && { fill: FILL, text: shapeText }),
		};
	};

const paths = ['Polygon', 'Polygon_Diagonal', 'BezierFill', 'Freeline'];
const openPaths = ['Polygon_Unfilled', 'Polygon_Diagonal_Unfilled', 'Bezier_Unfilled', 'Freeline_Unfilled'];

/** All that is neither a text nor tied to others. */
export const plainObjects = ['BasicShapes', ...shapeNames, ...Object.keys(lines), ...paths, ...openPaths];

// --- Forms

/** With the numbers by which the engine knows them, and what stands on some of them. */
const controls: [command: string, number: number, kind: FormControlKind, label?: string][] = [
	['Pushbutton', 302, 'pushButton', 'Push Button'],
	['RadioButton', 303, 'optionButton', 'Option Button'],
	['Imagebutton', 304, 'imageButton'],
	['CheckBox', 305, 'checkBox', 'Check Box'],
	['ListBox', 306, 'listBox'],
	['ComboBox', 307, 'comboBox'],
	['GroupBox', 308, 'groupBox', 'Group Box'],
	['Edit', 309, 'textBox'],
	['Label', 310, 'label', 'Label'],
	['FileControl', 312, 'fileSelection'],
	['ImageControl', 314, 'imageControl'],
	['DateField', 315, 'dateField'],
	['TimeField', 316, 'timeField'],
	['NumericField', 317, 'numericField'],
	['CurrencyField', 318, 'currencyField'],
	['PatternField', 319, 'patternField'],
	['FormattedField', 320, 'formattedField'],
	['ScrollBar', 321, 'scrollBar'],
	['SpinButton', 322, 'spinButton'],
];

const makeControl =
	(kind: FormControlKind, label?: string): Make =>
	({ box }) => ({
		kind: 'control',
		transform: ontoBox(box),
		control: { kind, name: label ?? kind, ...(label && { label }) },
	});

/** The command for a control of that number. */
export function controlNumbered(number: number): string | undefined {
	return controls.find(([, own]) => own === number)?.[0];
}

export const makers = new Map<string, Make>([
	...shapeNames.map((name) => [name, makeShape(name)] as const),
	// Straight, bent halfway, or bent right beside the box.
	['CalloutShapes.line-callout-1', makeCaption({ type: 2, escapeDirection: 2, escapeRelative: 5000 })],
	[
		'CalloutShapes.line-callout-2',
		makeCaption({ type: 3, escapeDirection: 0, escapeRelative: 5000, fitLineLength: true }),
	],
	[
		'CalloutShapes.line-callout-3',
		makeCaption({ type: 4, escapeDirection: 0, escapeRelative: 3000, lineLength: 300 }),
	],
	// For who names none.
	['BasicShapes', makeShape('BasicShapes.rectangle')],
	['Text', makeText],
	['VerticalText', makeVerticalText],
	['InsertObjectChart', makeChart],
	...Object.entries(lines).map(([name, heads]) => [name, makeLine(heads)] as const),
	['MeasureLine', makeMeasurement],
	...connectors,
	...paths.map((name) => [name, makePath(true)] as const),
	...openPaths.map((name) => [name, makePath(false)] as const),
	...controls.map(([name, , kind, label]) => [name, makeControl(kind, label)] as const),
]);
