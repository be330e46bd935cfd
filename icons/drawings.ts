/** What the package lacks, drawn in its manner: lines that are 1.5 wide and have round ends, on 24 by 24. */

const tableFrame =
	'M6.5 3.75h11q2.75 0 2.75 2.75v11q0 2.75-2.75 2.75h-11q-2.75 0-2.75-2.75v-11q0-2.75 2.75-2.75';

/**
 * The keys are plain names. In writeIcons.ts a name with "-24-regular" or "-20-regular" is tried
 * first, so an entry here counts where neither of these is known.
 */
export const drawings = {
	// Their colours say it too, the same in both themes.
	'audit-error': badge('#c62828', '<circle cx="12" cy="12" r="10"/>', 'm8.5 8.5 7 7m0-7-7 7'),
	'audit-ok': badge('#2e7d32', '<circle cx="12" cy="12" r="10"/>', 'm7.5 12.5 3 3 6-6.5'),
	'audit-warning': badge('#b45309', '<path d="M12 2 1.5 21.5h21z"/>', 'M12 9.5v5m0 3.5v.01'),
	...distributions(),
	overline: lines('M6.75 4.25h10.5M6.75 8v6c0 4 1.75 5.75 5.25 5.75s5.25-1.75 5.25-5.75V8'),
	'underline-double': lines(
		'M6.75 3.25v5.5c0 4 1.75 5.5 5.25 5.5s5.25-1.5 5.25-5.5v-5.5M6.75 17.75h10.5M6.75 21h10.5',
	),
	'table-header-row': lines(`${tableFrame}M4 9.25h16M4 6.5h16`),
	'table-banded-rows': lines(`${tableFrame}M4 8.25h16M4 12h16M4 15.75h16`),
	/** Beside pictures of tables with a style. */
	'table-without-style': {
		body:
			'<path fill="none" stroke="currentColor" stroke-width=".5" d="M1.7 3.2h28.6v25.6H1.7zM7.3 3.2v25.6M13.1 3.2v25.6' +
			'M18.9 3.2v25.6M24.7 3.2v25.6M1.7 8.75h28.6M1.7 13.7h28.6M1.7 18.5h28.6M1.7 23.4h28.6"/>',
		width: 32,
		height: 32,
	},
	watermark: lines(
		'M6.5 2.75h11q1.75 0 1.75 1.75v15q0 1.75-1.75 1.75h-11q-1.75 0-1.75-1.75v-15q0-1.75 1.75-1.75',
		'M12 7.25c1.9 2.2 3.25 4.2 3.25 6a3.25 3.25 0 0 1-6.5 0c0-1.8 1.35-3.8 3.25-6',
	),
};

/**
 * The paths are joined with nothing between them, so each has to begin with an absolute M: a small
 * m would count from the end of the one before.
 */
function lines(...paths: string[]) {
	const strokes = 'fill="none" stroke="currentColor" stroke-width="1.5" stroke-linecap="round"';
	return { body: `<path ${strokes} d="${paths.join('')}"/>`, width: 24, height: 24 };
}

/** Three objects with the lines between which they stand. */
function distributions() {
	// Left edges of boxes that are 4.5 wide, with 2.5 between them and 2.75 left over on both
	// sides.
	const starts = [2.75, 9.75, 16.75];
	const boxes = starts.map((x) => `M${x} 7.5h4.5v9h-4.5z`).join('');
	const by = (reach: number) => {
		const { body } = lines(boxes, starts.map((x) => `M${x + reach} 3v18`).join(''));
		// The matrix swaps x and y: the line from (2.75, 3) to (2.75, 21) becomes one from (3,
		// 2.75) to (21, 2.75), so left turns into top.
		return { across: body, down: `<g transform="matrix(0 1 1 0 0 0)">${body}</g>` };
	};
	// How far the lines lie from the left edges: for the second box they are at 9.75, 12 and
	// 14.25.
	const [start, middle, end] = [by(0), by(2.25), by(4.5)];
	const icon = (body: string) => ({ body, width: 24, height: 24 });
	return {
		'distribute-left': icon(start.across),
		'distribute-center': icon(middle.across),
		'distribute-right': icon(end.across),
		'distribute-top': icon(start.down),
		'distribute-middle': icon(middle.down),
		'distribute-bottom': icon(end.down),
	};
}

/**
 * Has no currentColor, which writeIcons.ts replaces, so the colours stay in both themes. The sign
 * comes last to lie over the shape.
 */
function badge(colour: string, shape: string, sign: string) {
	const white = 'fill="none" stroke="#fff" stroke-width="2" stroke-linecap="round" stroke-linejoin="round"';
	return { body: `<g fill="${colour}">${shape}</g><path ${white} d="${sign}"/>`, width: 24, height: 24 };
}
