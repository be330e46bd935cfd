/*
 * Turns a count of bytes into a translated text, going from bytes to KB to MB in steps of 1024.
 */
import { _, _n } from '../../core/translate';

const KILO = 1024;

/** "1 byte", "12 KB", "3.4 MB". */
export function formatByteSize(bytes: number, locale = String.locale): string {
	if (bytes < KILO) {
		const count = Math.round(bytes);
		return _n('%1 byte', '%1 bytes', count).replace('%1', String(count));
	}
	if (bytes < KILO ** 2) return _('%1 KB').replace('%1', String(Math.round(bytes / KILO)));
	const digits = { minimumFractionDigits: 1, maximumFractionDigits: 1, useGrouping: false };
	// Rounded to whole tenths first: 1,572,864 bytes make 15, which English shows as "1.5 MB".
	const tenths = Math.round((bytes * 10) / KILO ** 2);
	return _('%1 MB').replace('%1', new Intl.NumberFormat(locale || undefined, digits).format(tenths / 10));
}
