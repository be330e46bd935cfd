/** What the times and states mean that storages tell of presentations from which slides have come. */

import { _ } from '../../core/translate';
import type { SourceState } from '../../protocol/slides/sources';

const time = /^(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d)(?:\.(\d+))?(Z|[+-]\d\d:?\d\d)?$/;

/** Milliseconds. */
const SECOND = 1000;

const problems = new Map<string, () => string>([
	['missing', () => _('Missing')],
	['noaccess', () => _('No access')],
	['failed', () => _('Could not open')],
]);

export const LinkStatus = {
	/** NaN for what is no time. Storages write them with and without fractions. */
	parseTime(text: string | undefined): number {
		const [, seconds, fraction = '', zone = 'Z'] = time.exec(text ?? '') ?? [];
		if (!seconds) return Number.NaN;
		const milliseconds = fraction.padEnd(3, '0').slice(0, 3);
		return Date.parse(`${seconds}.${milliseconds}${zone.replace(/^(...)(\d\d)$/, '$1:$2')}`);
	},

	isWholeSeconds(text: string): boolean {
		const [, seconds, fraction] = time.exec(text) ?? [];
		return seconds !== undefined && fraction === undefined;
	},

	sameTime(a: string, b: string): boolean {
		if (a === b) return true;
		const isCoarse = LinkStatus.isWholeSeconds(a) || LinkStatus.isWholeSeconds(b);
		const [first, second] = [a, b].map((text) => {
			const read = LinkStatus.parseTime(text);
			return isCoarse ? Math.floor(read / SECOND) : read;
		});
		return first === second;
	},

	isOutdated(readTime: string, currentTime: string): boolean {
		return readTime !== '' && currentTime !== '' && !LinkStatus.sameTime(readTime, currentTime);
	},

	/** One that was closed for a time without use is opened again. */
	isReadable(state: SourceState): boolean {
		return state !== '' && !problems.has(state);
	},

	problemBadge(state: SourceState): { kind: 'missing'; label: string } | null {
		const label = problems.get(state)?.();
		return label === undefined ? null : { kind: 'missing', label };
	},
};
