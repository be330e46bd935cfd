/**
 * How a dimension line is drawn: a line beside what it measures, two help lines that lead there, and the length as a text.
 * Client and server go by the same rules. Lengths are those of the measurement's own unit: `along` counts from the first
 * end of what is measured, `across` from the line between the two ends.
 */

import type { Matrix2D } from '../Matrix2D';
import type { PathPolygon } from '../paths/PathGeometry';

export interface MeasurementValues {
	/** As it is written, without its unit. */
	readonly value: string;
	readonly unit?: string;
	readonly decimalSeparator?: string;
	readonly decimals?: number;
	/** The dimension line stands on the side to which the square's y axis leads. */
	readonly below?: boolean;
	/** Between the measured line and the dimension line. */
	readonly lineDistance?: number;
	/** How far the help lines reach beyond that. */
	readonly overhang?: number;
	/** Where they begin: at the distance less their lengths. */
	readonly helpLineDistance?: number;
	readonly helpLineLength1?: number;
	readonly helpLineLength2?: number;
	readonly startArrowWidth?: number;
	readonly startArrowLength?: number;
	readonly endArrowWidth?: number;
	readonly endArrowLength?: number;
	readonly lineWidth?: number;
	readonly textWidth?: number;
	readonly textHeight?: number;
	/** 0: in the middle; -1 and 1: beside the ends; 2: where it fits. */
	readonly textAlong?: number;
	/** 0: in the line, which is split for it; -1 and 1: beside it; 2: like -1. */
	readonly textAcross?: number;
	readonly textTurnedRightAngle?: boolean;
	/** Rather than stand upside down. */
	readonly textTurnsItself?: boolean;
	readonly textLeftDistance?: number;
	readonly textRightDistance?: number;
	readonly textUpperDistance?: number;
	readonly textLowerDistance?: number;
}

export interface Layout {
	length: number;
	/** Of the dimension line, from where to where along. */
	pieces: (readonly [from: number, to: number])[];
	/** Where that stands, across. */
	line: number;
	/** The arrows stand beside the ends, as there is no room between them. */
	hasArrowsOutside: boolean;
	/** Of each, from where to where across. */
	helpLines: (readonly [from: number, to: number])[];
	/** Where the box of the text begins. */
	text: { along: number; across: number };
	isUpsideDown: boolean;
}

export const sideOf = ({ below }: MeasurementValues) => (below ? 1 : -1);

/** In the measurement's own unit. */
export const measuredLength = (square: Matrix2D) => square.lengthOfXAxis() / (square.lengthOfYAxis() || 1);

/** Nothing where there is no length. */
export function layOut(
	values: MeasurementValues,
	square: Matrix2D,
	textWidth = values.textWidth ?? 0,
): Layout | undefined {
	const length = measuredLength(square);
	if (!length) return undefined;
	const { startArrowWidth = 0, startArrowLength = 0, endArrowWidth = 0, endArrowLength = 0 } = values;
	const { textHeight = 0, lineWidth = 0, textTurnedRightAngle, textTurnsItself, below } = values;
	const {
		textLeftDistance = 0,
		textRightDistance = 0,
		textUpperDistance = 0,
		textLowerDistance = 0,
	} = values;
	const [lengths, widths] = [startArrowLength + endArrowLength, startArrowWidth + endArrowWidth];
	const between = lengths + widths / 2;
	const outside = (lengths + widths) / 2;
	const halfLine = lineWidth / 2;

	let textAcross = values.textAcross === 2 ? -1 : (values.textAcross ?? 0);
	const isSplit = textAcross === 0;
	let textAlong = values.textAlong ?? 0;
	let hasArrowsOutside = between > length;
	if (textAlong === 2) {
		textAlong = textWidth > length ? -1 : 0;
		hasArrowsOutside ||= textWidth + (isSplit ? between : lengths + widths / 8) > length;
	}
	hasArrowsOutside ||= textAlong !== 0;

	let angle = square.rotation();
	if (textTurnedRightAngle) {
		angle -= Math.PI / 2;
		if (textTurnsItself && angle < -Math.PI) angle += 2 * Math.PI;
	}
	const isUpsideDown = textTurnsItself === true && (angle > Math.PI / 4 || angle < -0.75 * Math.PI);
	if (below || (isUpsideDown && !textTurnedRightAngle)) textAcross = -textAcross;

	const { lineDistance = 0, overhang = 0, helpLineDistance = 0 } = values;
	const side = sideOf(values);
	const line = side * lineDistance;
	const beyond = side * (lineDistance + overhang);
	const { helpLineLength1 = 0, helpLineLength2 = 0 } = values;

	const pieces: Layout['pieces'] = [];
	if (hasArrowsOutside) {
		const before = !isSplit && textAlong === -1 ? startArrowLength + textWidth : outside;
		const behind = !isSplit && textAlong === 1 ? endArrowLength + textWidth : outside;
		pieces.push([-before, 0], [length, length + behind]);
		if (!isSplit || textAlong) pieces.push([0, length]);
	} else if (isSplit) {
		const half = (length - textWidth - lengths / 4) / 2;
		pieces.push([0, half], [length - half, length]);
	} else pieces.push([0, length]);

	const gap = 0.18 * outside + halfLine;
	const along =
		textAlong < 0
			? -(startArrowLength + textWidth + gap) - textRightDistance - (isSplit ? outside - startArrowLength : 0)
			: textAlong > 0
				? length + endArrowLength + gap + textLeftDistance + (isSplit ? outside - endArrowLength : 0)
				: (length - textWidth + textLeftDistance - textRightDistance) / 2;
	const across =
		textAcross < 0
			? line - (textHeight + 0.1 * outside + halfLine) - textLowerDistance
			: textAcross > 0
				? line + 0.1 * outside + halfLine + textUpperDistance
				: line - textHeight / 2 + (textUpperDistance - textLowerDistance) / 2;

	return {
		length,
		pieces,
		line,
		hasArrowsOutside,
		helpLines: [helpLineLength1, helpLineLength2].map((own) => [side * (helpLineDistance - own), beyond]),
		text: { along, across },
		isUpsideDown,
	};
}

/** The lines and the box of the text, in twips of the page. */
export function laidOut(
	values: MeasurementValues,
	square: Matrix2D,
	textWidth = values.textWidth ?? 0,
): PathPolygon[] | undefined {
	const layout = layOut(values, square, textWidth);
	if (!layout) return undefined;
	const { length, pieces, line, helpLines, text } = layout;
	const drawn = (closed: boolean, ...places: (readonly [along: number, across: number])[]): PathPolygon => ({
		closed,
		points: places.map(([along, across]) => {
			const { x, y } = square.apply(along / length, across);
			return { x, y };
		}),
	});
	const [left, right] = [text.along, text.along + textWidth];
	const [top, bottom] = [text.across, text.across + (values.textHeight ?? 0)];
	return [
		...pieces.map(([from, to]) => drawn(false, [from, line], [to, line])),
		...helpLines.map(([from, to], at) => drawn(false, [at * length, from], [at * length, to])),
		drawn(true, [left, top], [right, top], [right, bottom], [left, bottom]),
	];
}
