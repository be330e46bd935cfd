/**
 * What an object on a page is made of. Lengths are twips of the page, and any field but `id` and `kind` may be missing.
 * The names and forms are those in which objects are stored.
 */

import type { ConnectorRouting, GluePoint } from '../../src/geometry/connectors/ConnectorRouting';
import type { MeasurementValues } from '../../src/geometry/measurements/layout';
import type { PathPolygon } from '../../src/geometry/paths/PathGeometry';
import type { FormControlValues } from '../../src/protocol/vectors/formControls';
import type { CaptionValues } from '../../src/protocol/vectors/pages';
import type {
	ColorModifier,
	Glow,
	Gradient,
	GraphicFill,
	Hatch,
	LineValues,
	MatrixValues,
	Primitive,
	Reflection,
	SoftEdge,
} from '../../src/protocol/vectors/primitives';
import type { SceneView, SolidPrimitive, SpaceMatrixValues } from '../../src/protocol/vectors/scenes';
import type { ShadowValues } from '../../src/vector/previews/ShadowLook';
import type { StoredEffect } from '../slides/effects/StoredEffect';
import type { CellRange } from './tables/places';

export interface ObjectFields {
	readonly kind:
		| 'text'
		| 'shape'
		| 'line'
		| 'picture'
		| 'group'
		| 'control'
		| 'connector'
		| 'media'
		| 'table'
		| 'chart'
		| 'scene'
		| 'solid';
	/** The group that holds it. */
	readonly parent?: number;
	/** Among those with the same parent, lower ones lie behind. */
	readonly z?: number;
	/** The unit square onto the page; groups have none. */
	readonly transform?: MatrixValues;
	/** The name of the outline that it has without a `path`, such as "BasicShapes.rectangle". */
	readonly shape?: string;
	/** What its own handles have made of that. */
	readonly adjust?: readonly number[];
	/** In the unit square. */
	readonly path?: readonly PathPolygon[];
	/**
	 * People have changed points of the path, which may reach out of the unit square since: then whoever undoes that doesn't
	 * disturb who has moved the object. It is so only within the object; for all others the square lies around the path.
	 */
	readonly reachesOut?: boolean;
	/** Of a line that writes how long something is; its `transform` leads from one end of that to the other. */
	readonly measurement?: MeasurementFields;
	/** Of a shape with a tail, which ends at a place of the page. */
	readonly caption?: CaptionValues & { readonly end: { readonly x: number; readonly y: number } };
	readonly fill?: Fill;
	readonly line?: LineValues;
	readonly shadow?: ShadowValues;
	readonly glow?: Omit<Glow, keyof Painted>;
	readonly softEdge?: Omit<SoftEdge, keyof Painted>;
	readonly reflection?: Omit<Reflection, keyof Painted>;
	readonly picture?: PictureFields;
	readonly control?: ControlFields;
	/** Of a connector, which has no `transform`: its run follows from this and from the objects at its ends. */
	readonly routing?: ConnectorRouting;
	readonly tiedToAtStart?: number;
	readonly tiedToAtEnd?: number;
	/** Where connectors can hold on to it, beside its sides. */
	readonly gluePoints?: readonly GluePoint[];
	readonly media?: MediaFields;
	readonly table?: TableFields;
	readonly chart?: ChartFields;
	/** On a sheet, those that the chart shows: its data follow from them. */
	readonly cells?: CellsOfChart;
	/** On a sheet, the cell that it goes along with. */
	readonly tie?: CellTie;
	/** The slide's own text has none: it stands before the slide's objects in the file. */
	readonly text?: TextFields;
	/** Of a 3D scene. It lies where its `transform` says. */
	readonly scene3D?: Omit<SceneView, 'placement'>;
	/** Of what is in one, into the space of its holder. */
	readonly transform3D?: SpaceMatrixValues;
	/** The body, which is only one. */
	readonly primitives3D?: readonly SolidPrimitive[];
	readonly name?: string;
	readonly title?: string;
	readonly description?: string;
	/** Where a click on it leads in a show: an address, or "#" and the id of a slide. */
	readonly link?: string;
	/** Whoever deletes it empties it, and it stays. */
	readonly placeholder?: boolean;
	/** A group that is taken as one; its first object spans it. */
	readonly isDiagram?: boolean;
	/** In twips of the page, drawn in place of all that. They go along when `transform` changes. */
	readonly primitives?: readonly Primitive[];
}

/** An object as it stands in a file. */
export interface StoredObject extends ObjectFields {
	readonly id?: number;
	/** Of copies, the first has the effects of all of them. */
	readonly effects?: readonly StoredEffect[];
	/** Of copies, the first says how large their page was. */
	readonly pageSize?: { readonly width: number; readonly height: number };
}

/** What an effect has beside its look: it follows from the object. */
interface Painted extends Primitive {
	bounds: unknown;
	matrix: unknown;
	range: unknown;
}

/** One of these; a hatch may have a colour behind it. */
export interface Fill {
	readonly color?: string;
	readonly gradient?: Gradient;
	readonly hatch?: Hatch;
	/** A tile, as parts of the object's box, and what is on it. */
	readonly pattern?: { referenceRange: readonly number[]; children: readonly Primitive[] };
	readonly fillGraphic?: Omit<GraphicFill, 'checksum'> & { file: string };
	readonly transparency?: number;
}

export interface PictureFields {
	/** As an address that holds it. */
	readonly file: string;
	/** Parts of its own size. */
	readonly cropLeft?: number;
	readonly cropRight?: number;
	readonly cropTop?: number;
	readonly cropBottom?: number;
	readonly mirror?: number;
	/** Tenths of a degree. */
	readonly rotation?: number;
	/** 255 is opaque. */
	readonly alpha?: number;
	readonly colorModifiers?: readonly ColorModifier[];
}

/**
 * By the ids of their first and last column and row, which stay the same wherever cells are put in. In files they are
 * indexes. What is missing reaches to that end of the sheet.
 */
export interface BlockOfChart {
	readonly columns: { readonly first?: number; readonly last?: number };
	readonly rows: { readonly first?: number; readonly last?: number };
}

export interface CellsOfChart extends BlockOfChart {
	/** Blocks that were selected apart. */
	readonly further?: readonly BlockOfChart[];
	/** Of a copy: names the sheet. */
	readonly of?: string;
}

/** By the ids of its column and its row, and where it began when `transform` was set. */
export interface CellTie {
	readonly column: number;
	readonly row: number;
	readonly x: number;
	readonly y: number;
}

/** In twips; see how it is laid out. */
export interface MeasurementFields
	extends Pick<
		MeasurementValues,
		'below' | 'lineDistance' | 'overhang' | 'helpLineDistance' | 'helpLineLength1' | 'helpLineLength2'
	> {
	readonly unit: 'cm' | 'in';
	readonly decimalSeparator?: string;
}

/** A table of numbers, and how it is shown. */
export interface ChartFields {
	/** Columns where nothing is said. */
	readonly kind?: 'columns' | 'lines' | 'pie';
	readonly title?: string;
	/** One for each row of the table. */
	readonly labels: readonly string[];
	readonly series: readonly ChartSeries[];
	readonly hasLegend?: boolean;
	/** Lines across, at the numbers of the axis. */
	readonly hasGrid?: boolean;
	/** By which changes find their place while the document is open (`charts/changes.ts`). */
	readonly rowIds?: readonly number[];
	readonly seriesIds?: readonly number[];
}

export interface ChartSeries {
	readonly name: string;
	/** As many as there are labels; nothing where nobody has written a number. */
	readonly values: readonly (number | null)[];
}

export interface TableFields {
	/** The right edges of the columns and the lower ones of the rows, as parts of the table's size: the last is 1. */
	readonly columns: readonly number[];
	readonly rows: readonly number[];
	/** Row by row. */
	readonly cells: readonly (readonly TextFields[])[];
	/** Cells that are one: the first of them is shown in the place of all. */
	readonly merged?: readonly CellRange[];
}

/** A video or a sound, and its subtitles, as addresses that hold them. */
export interface MediaFields {
	readonly file: string;
	readonly mimeType: string;
	readonly srt?: string;
	/** The picture that shows as long as it doesn't play, as an address that holds it. */
	readonly poster?: string;
	/** People write over it. */
	readonly isBackground?: boolean;
}

/** Of a form. Options with the same name belong together: one of them is chosen. */
export interface ControlFields extends Omit<FormControlValues, 'checksum'> {
	/** The picture on it, as an address that holds it. */
	readonly file?: string;
}

export interface TextFields {
	/** As lines of a stored text. */
	readonly paragraphs: readonly string[];
	/** Left, top, right, bottom. */
	readonly insets?: readonly number[];
	readonly anchor?: 'top' | 'middle' | 'bottom';
	/** The object is at least as high as its text, or as wide too. */
	readonly grows?: 'down' | 'both';
}
