/*
 * Turns the counts gathered by `VectorData` into text: a line for each kind that has come, and an
 * indented one below it if the server has pushed any of it. Nothing is kept between calls.
 */
import type { VectorData } from './VectorData';

export interface DataTally {
	frames: number;
	bytes: number;
	smallest: number;
	largest: number;
}

const labels = [
	['content', 'Vector content'],
	['font', 'Vector fonts'],
	['graphics', 'Vector graphics'],
];

export function vectorDataText({ kinds }: VectorData): string {
	// The order is that of `labels`, not of arrival, and a kind without a label is left out.
	const lines = labels.flatMap(([kind, label]) => {
		const counts = kinds.get(kind);
		if (!counts) return [];
		const { all, pushed, json } = counts;
		// The dash avoids a division by zero.
		const ratio = all.bytes ? (json / all.bytes).toFixed(1) : '-';
		const line = `${label}: ${describe(all)}, JSON ${formatBytes(json)} (${ratio}:1)`;
		return pushed.frames ? [line, `  pushed deltas: ${describe(pushed)}`] : [line];
	});
	return lines.join('\n');
}

function describe({ frames, bytes, smallest, largest }: DataTally): string {
	const [total, least, most] = [bytes, smallest, largest].map(formatBytes);
	return `${frames} frames, ${total}, smallest ${least}, largest ${most}`;
}

/**
 * The steps are powers of 1024: 1023 stays '1023 B', and 1536 becomes '1.5 KB'.
 */
export function formatBytes(bytes: number): string {
	if (bytes < 1024) return `${bytes} B`;
	if (bytes < 1024 ** 2) return `${(bytes / 1024).toFixed(1)} KB`;
	return `${(bytes / 1024 ** 2).toFixed(1)} MB`;
}
