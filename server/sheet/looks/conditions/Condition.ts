/**
 * What cells show beside their values, or behind them, because of these: a colour between two others, a bar, a sign, or
 * the colour of a rule that holds. It is part of a cell's format, and so goes wherever that goes.
 */

import { setsOfSigns } from './signs';

export interface Scale {
	kind: 'scale';
	/** Of the least value, perhaps of one halfway, and of the greatest. */
	colours: readonly number[];
}

export interface Bar {
	kind: 'bar';
	colour: number;
	isFading: boolean;
}

export interface Signs {
	kind: 'signs';
	/** As the gallery counts the sets. */
	set: number;
}

export interface Rule {
	kind: 'rule';
	rule: RuleNumber;
	/** What values are compared with: numbers, but for texts. */
	values: readonly string[];
	colour: number;
}

export type Choice = Scale | Bar | Signs | Rule;

/** Cells whose conditions have the same number are compared with each other. */
export type Condition = Choice & { readonly id: number };

/** As the menus number them. */
export const RuleNumber = {
	equal: 0,
	less: 1,
	greater: 2,
	between: 6,
	duplicate: 8,
	top: 11,
	bottom: 12,
	topPercent: 13,
	bottomPercent: 14,
	aboveAverage: 15,
	belowAverage: 16,
	containing: 23,
} as const;
export type RuleNumber = (typeof RuleNumber)[keyof typeof RuleNumber];

/** How many values each is given. */
export function countOfValues(rule: RuleNumber): number {
	const { duplicate, aboveAverage, belowAverage, between } = RuleNumber;
	if (rule === duplicate || rule === aboveAverage || rule === belowAverage) return 0;
	return rule === between ? 2 : 1;
}

/** The others are about texts too. */
export function needsNumbers(rule: RuleNumber): boolean {
	return rule !== RuleNumber.equal && rule !== RuleNumber.containing;
}

const [GREEN, YELLOW, RED, BLUE, WHITE] = [0x4caf6d, 0xf5c242, 0xe05c4f, 0x4a90d9, 0xffffff];

export const colours: readonly [name: string, colour: number][] = [
	['Red', RED],
	['Orange', 0xee9336],
	['Yellow', YELLOW],
	['Green', GREEN],
	['Light Blue', 0x79c3ec],
	['Blue', BLUE],
	['Purple', 0xa06cc4],
	['White', WHITE],
];

/** In the order of the galleries. */
export const scales: readonly (readonly number[])[] = [
	[RED, YELLOW, GREEN],
	[GREEN, YELLOW, RED],
	[RED, WHITE, GREEN],
	[GREEN, WHITE, RED],
	[RED, WHITE, BLUE],
	[BLUE, WHITE, RED],
	[WHITE, RED],
	[RED, WHITE],
	[WHITE, GREEN],
	[GREEN, WHITE],
	[YELLOW, GREEN],
	[GREEN, YELLOW],
];
export const barColours: readonly number[] = [BLUE, GREEN, RED, 0xee9336, 0x79c3ec, 0xa06cc4];

let latestId = 0;

export function withNumber(choice: Choice): Condition {
	return { ...choice, id: ++latestId };
}

/** A cell has one scale, one bar and one set of signs. Of its rules, the newest that holds counts. */
export function withCondition(
	conditions: readonly Condition[] = [],
	condition: Condition,
): readonly Condition[] {
	const { kind } = condition;
	return [...conditions.filter((other) => kind === 'rule' || other.kind !== kind), condition];
}

/** Those of a stored format. What a file has may be anything. */
export function readConditions(stored: readonly Partial<Condition>[]): readonly Condition[] {
	return stored.flatMap((condition) => {
		const { id } = condition;
		const choice = readChoice(condition);
		if (!choice || !Number.isSafeInteger(id) || id! <= 0) return [];
		latestId = Math.max(latestId, id!);
		return { ...choice, id: id! };
	});
}

const isColour = (value: unknown): value is number =>
	Number.isInteger(value) && (value as number) >= 0 && (value as number) <= 0xffffff;
export const isRule = (value: unknown): value is RuleNumber =>
	(Object.values(RuleNumber) as unknown[]).includes(value);

function readChoice(stored: Partial<Condition>): Choice | undefined {
	switch (stored.kind) {
		case 'scale': {
			const { kind, colours = [] } = stored;
			const isWhole = (colours.length === 2 || colours.length === 3) && colours.every(isColour);
			return isWhole ? { kind, colours } : undefined;
		}
		case 'bar': {
			const { kind, colour, isFading } = stored;
			return isColour(colour) ? { kind, colour, isFading: isFading === true } : undefined;
		}
		case 'signs': {
			const { kind, set = -1 } = stored;
			return Number.isInteger(set) && set in setsOfSigns ? { kind, set } : undefined;
		}
		case 'rule': {
			const { kind, rule, values = [], colour } = stored;
			if (!isRule(rule) || !isColour(colour) || values.length !== countOfValues(rule)) return undefined;
			return { kind, rule, values: values.map(String), colour };
		}
		default:
			return undefined;
	}
}
