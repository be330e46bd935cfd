/** Borders of cells, as the engine's commands carry them. */

/** Which lines the selected cells have around them and between them: 1 or 0 for each. */
export type BorderFlags = [
	left: number,
	right: number,
	bottom: number,
	top: number,
	horizontal: number,
	vertical: number,
];

/** What menus offer. The numbers of the choices, which their icons bear, begin with 1. */
export const borderPresets: readonly BorderFlags[] = [
	[0, 0, 0, 0, 0, 0],
	[1, 0, 0, 0, 0, 0],
	[0, 1, 0, 0, 0, 0],
	[1, 1, 0, 0, 0, 0],
	[0, 0, 0, 1, 0, 0],
	[0, 0, 1, 0, 0, 0],
	[0, 0, 1, 1, 0, 0],
	[1, 1, 1, 1, 0, 0],
	[0, 0, 1, 1, 1, 0],
	[1, 1, 1, 1, 1, 0],
	[1, 1, 1, 1, 0, 1],
	[1, 1, 1, 1, 1, 1],
];

const flagNames = ['Left', 'Right', 'Bottom', 'Top', 'Horizontal', 'Vertical'];

/** For exactly these borders. The flag behind them has no meaning yet. */
export function getBorderStyleVYXCommand(...flags: [...BorderFlags, seventh?: number]): string {
	const written = flagNames.map((name, at) => `${name}:bool=${Boolean(flags[at])}`);
	return `.vyx:SetBorderStyle?${written.join('&')}`;
}

/** The engine's numbers. */
export const VYX_BorderLineStyle = { NONE: 32767, SOLID: 1, DOUBLE: 3 } as const;

/** The engine takes a line only as a whole. Widths are twips; a single line has no inner one, and no distance. */
export function getLineStyleModificationCommand(
	style: number,
	outer: number,
	inner: number,
	distance: number,
): string {
	const short = (value: number) => ({ type: 'short', value });
	const value = {
		Color: { type: 'com.vyx.api.util.Color', value: 0 },
		InnerLineWidth: short(inner),
		OuterLineWidth: short(outer),
		LineDistance: short(distance),
		LineStyle: short(style),
		LineWidth: { type: 'unsigned long', value: outer + inner + distance },
	};
	const line = { LineStyle: { type: 'com.vyx.api.table.BorderLine2', value } };
	return `.vyx:LineStyle ${JSON.stringify(line)}`;
}
