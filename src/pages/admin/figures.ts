/** Figures as people read them. */

/** Long lists need the same again and again, and to make one takes long. */
const formats = ['kilobyte', 'megabyte', 'gigabyte', 'terabyte'].map((unit, at) => {
	const options = { style: 'unit', unit, maximumFractionDigits: at ? 1 : 0 } as const;
	return new Intl.NumberFormat(String.locale, options);
});

export function formatKilobytes(kilobytes: number): string {
	const power = Math.floor(Math.log(Math.max(1, kilobytes)) / Math.log(1024));
	const at = Math.min(formats.length - 1, power);
	return formats[at].format(kilobytes / 1024 ** at);
}

/** "1:02:05" */
export function formatSeconds(seconds: number): string {
	const parts = [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, Math.floor(seconds) % 60];
	return parts.map((part, i) => (i ? String(part).padStart(2, '0') : part)).join(':');
}
