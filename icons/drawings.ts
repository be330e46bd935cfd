/** What the package lacks, drawn in its manner: lines that are 1.5 wide and have round ends, on 24 by 24. */

export const drawings = {
	overline: lines('M6.75 4.25h10.5M6.75 8v6c0 4 1.75 5.75 5.25 5.75s5.25-1.75 5.25-5.75V8'),
	'underline-double': lines(
		'M6.75 3.25v5.5c0 4 1.75 5.5 5.25 5.5s5.25-1.5 5.25-5.5v-5.5M6.75 17.75h10.5M6.75 21h10.5',
	),
	watermark: lines(
		'M6.5 2.75h11q1.75 0 1.75 1.75v15q0 1.75-1.75 1.75h-11q-1.75 0-1.75-1.75v-15q0-1.75 1.75-1.75',
		'M12 7.25c1.9 2.2 3.25 4.2 3.25 6a3.25 3.25 0 0 1-6.5 0c0-1.8 1.35-3.8 3.25-6',
	),
};

function lines(...paths: string[]) {
	const strokes = 'fill="none" stroke="currentColor" stroke-width="1.5" stroke-linecap="round"';
	return { body: `<path ${strokes} d="${paths.join('')}"/>`, width: 24, height: 24 };
}
