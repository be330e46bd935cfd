/**
 * How letters look beyond their marks. Each look that is in use has a number, which stands above the bits of the
 * marks: one number is the whole format of a run.
 */

export interface LetterLook {
	/** Colours are numbers, red first. Black and no highlighting aren't written down. */
	readonly colour?: number;
	readonly highlight?: number;
	/** The name of a font; none for the one that every text begins with. */
	readonly font?: string;
	/** In points, where it is another than that of the paragraph's style. */
	readonly size?: number;
	/** Twips that letters stand further apart. */
	readonly spacing?: number;
	/** Twips of a picture that has another size than its own. Letters have none. */
	readonly width?: number;
	readonly height?: number;
	/** Where they lead (`links.ts`). */
	readonly link?: string;
	/** The note whose number they are. */
	readonly note?: number;
}

const BITS = 8;
export const lookMask = ~0 << BITS;
const MOST = 1 << (32 - BITS);

const looks: LetterLook[] = [{}];
const numbers = new Map<string, number>();

export function lookOf(marks: number): LetterLook {
	return looks[marks >>> BITS];
}

/** The note whose number it is. */
export const noteOf = ({ marks }: { readonly marks: number }): number | undefined => lookOf(marks).note;

/** The marks with some members of their look changed. */
export function withLook(marks: number, change: LetterLook): number {
	const { colour, highlight, font, size, spacing, width, height, link, note } = {
		...lookOf(marks),
		...change,
	};
	const look: LetterLook = {
		colour: colour || undefined,
		highlight,
		font,
		size,
		spacing: spacing || undefined,
		width,
		height,
		link,
		note,
	};
	return (marks & ~lookMask) | (numberOf(look) << BITS);
}

function numberOf(look: LetterLook): number {
	if (Object.values(look).every((value) => value === undefined)) return 0;
	const key = JSON.stringify(look);
	const known = numbers.get(key);
	if (known !== undefined) return known;
	if (looks.length === MOST) return 0;
	numbers.set(key, looks.length);
	return looks.push(look) - 1;
}

/** What is written beside a picture doesn't get its size, and beside the number of a note it is none. */
export function withoutOwn(marks: number): number {
	return withLook(marks, { width: undefined, height: undefined, note: undefined });
}

/** What is no matter of formats stays whatever becomes of these: where letters lead, and how large a picture is. */
export function withOwnOf(marks: number, before: number): number {
	const { width, height, link } = lookOf(before);
	return withLook(marks, { width, height, link });
}

/** What two runs share. */
export function commonMarks(a: number, b: number): number {
	const common = a & b & ~lookMask;
	if (a >>> BITS === b >>> BITS) return common | (a & lookMask);
	const other: Partial<Record<string, unknown>> = { ...lookOf(b) };
	return withLook(
		common,
		Object.fromEntries(Object.entries(lookOf(a)).filter(([name, value]) => other[name] === value)),
	);
}

/** 0 is black. */
export function colourOf(marks: number): number {
	return lookOf(marks).colour ?? 0;
}

export function hexOf(colour: number): string {
	return `#${colour.toString(16).padStart(6, '0')}`;
}

/** Which note it is shows by its number. */
const NOTE = 'note';
/** Of notes that have just been read, until `splitNotes` finds out which number belongs to which. */
export const UNPAIRED = 0;

/** The attributes of a <font> element in HTML, and in stored texts. */
export function writeLook({ colour, highlight, font, size, spacing, note }: LetterLook): string {
	const css = [
		size && `font-size: ${size}pt`,
		spacing && `letter-spacing: ${spacing / 20}pt`,
		highlight !== undefined && `background-color: ${hexOf(highlight)}`,
	].filter(Boolean);
	const attributes = [
		colour && `color="${hexOf(colour)}"`,
		font && `face="${font}"`,
		css.length && `style="${css.join('; ')}"`,
		note !== undefined && `class="${NOTE}"`,
	];
	return attributes.filter(Boolean).join(' ');
}

const SMALLEST = 2;
/** Points that a page has room for. */
const LARGEST = 500;

export function limitSize(points: number): number {
	return Math.min(LARGEST, Math.max(SMALLEST, Math.round(points * 10) / 10));
}

/** What an element's attributes say of its letters; nothing where they say nothing. */
export function readLook({
	color = '',
	face = '',
	style = '',
	class: kind,
}: Record<string, string | undefined>): LetterLook {
	const css = new Map(
		Array.from(style.matchAll(/([\w-]+)\s*:\s*([^;]+)/g), ([, name, value]) => [
			name.toLowerCase(),
			value.trim(),
		]),
	);
	const points = (name: string) => /^(-?[\d.]+)pt$/.exec(css.get(name) ?? '')?.[1];
	const [size, spacing] = [points('font-size'), points('letter-spacing')];
	const look: Partial<Record<keyof LetterLook, unknown>> = {
		colour: readColour(css.get('color') ?? color),
		highlight: readColour(css.get('background-color') ?? ''),
		font: isFontName(face) ? face : undefined,
		size: size && limitSize(Number(size)),
		spacing: spacing && Math.round(Number(spacing) * 20),
		note: kind === NOTE ? UNPAIRED : undefined,
	};
	return Object.fromEntries(Object.entries(look).filter(([, value]) => value !== undefined));
}

function readColour(text: string): number | undefined {
	const digits = /^#([0-9a-f]{6})$/i.exec(text)?.[1];
	return digits === undefined ? undefined : Number.parseInt(digits, 16);
}

/** Names stand in quotes, here and where they are drawn. */
export function isFontName(name: string): boolean {
	return /^[\p{L}\p{N} ._-]{1,60}$/u.test(name);
}
