/**
 * Pictures in a text. Each stands there as one character, so that it is selected, moved, removed and undone as
 * letters are. The characters are from a plane of Unicode that has none of its own; nobody can type them.
 */

import { createHash } from 'node:crypto';
import { Image } from '@napi-rs/canvas';
import type { LetterLook } from '../looks/letterLooks';
import { repeatedElements } from './repeatedElements';

export interface Picture {
	image: Image;
	/** In twips, at its own size. */
	width: number;
	height: number;
	/** The file, as HTML names it. */
	address: string;
	/** By which clients fetch it; a whole number that they can hold. */
	checksum: number;
}

export const pictureCharacters = /[\u{100000}-\u{10fffd}]/gu;
const FIRST = 0x10_0000;
const MOST = 0xfffe;
/** In an SVG. With more of them everybody would wait for seconds. */
const MOST_REPEATED = 50_000;
/** Of other pictures. Those of good cameras have as many; a few letters can stand for far more. */
const MOST_PIXELS = 100_000_000;
const TWIPS_PER_PIXEL = 15;

const pictures: Picture[] = [];
const byChecksum = new Map<number, Picture>();
/** The characters of known pictures, by the digests of their bytes. In every document they stand for the same picture. */
const characters = new Map<string, string>();

/** How the files of each type begin. */
const beginnings: [type: string, beginning: RegExp][] = [
	['image/png', /^\x89PNG/],
	['image/jpeg', /^\xff\xd8\xff/],
	['image/gif', /^GIF8/],
	['image/webp', /^RIFF....WEBP/s],
	['image/bmp', /^BM/],
	['image/svg+xml', /^\s*<(\?xml|!--|!doctype svg|svg)/i],
];

/** The character for a picture, or nothing when the file is none that can be drawn. */
export function characterFor(file: Uint8Array): string | undefined {
	const hash = createHash('sha256').update(file).digest();
	const digest = hash.toString('base64');
	const known = characters.get(digest);
	if (known) return known;
	const bytes = Buffer.from(file);
	const start = bytes.toString('latin1', 0, 100);
	const [type] = beginnings.find(([, beginning]) => beginning.test(start)) ?? [];
	if (!type || pictures.length === MOST) return undefined;
	const isDrawing = type === 'image/svg+xml';
	if (isDrawing && repeatedElements(bytes.toString()) > MOST_REPEATED) return undefined;
	const image = new Image();
	image.src = bytes;
	if (!image.width || !image.height) return undefined;
	if (!isDrawing && image.width * image.height > MOST_PIXELS) return undefined;
	const character = String.fromCodePoint(FIRST + pictures.length);
	const picture = {
		image,
		width: image.width * TWIPS_PER_PIXEL,
		height: image.height * TWIPS_PER_PIXEL,
		address: `data:${type};base64,${bytes.toString('base64')}`,
		checksum: hash.readUIntBE(0, 6),
	};
	pictures.push(picture);
	byChecksum.set(picture.checksum, picture);
	characters.set(digest, character);
	return character;
}

/** The character for a picture that is written out in its address; pictures elsewhere aren't fetched. */
export function characterAt(address: string): string | undefined {
	const [, content] = /^data:image\/[\w.+-]+;base64,([\w+/=\s]+)$/.exec(address) ?? [];
	return content && characterFor(Buffer.from(content, 'base64'));
}

export function pictureWith(checksum: number): Picture | undefined {
	return byChecksum.get(checksum);
}

export function pictureOf(character: string): Picture | undefined {
	// Asked for every letter that is laid out.
	return character.length === 2 ? pictures[character.codePointAt(0)! - FIRST] : undefined;
}

/** An element for each picture in a text that is written as HTML; its size stands there where it isn't its own. */
export function writePictures(html: string, { width, height }: LetterLook): string {
	const size = width && height ? ` style="width: ${width / 20}pt; height: ${height / 20}pt"` : '';
	return html.replace(
		pictureCharacters,
		(character) => `<img src="${pictureOf(character)?.address}"${size}>`,
	);
}

/** Twips of the units that lengths have in HTML. */
const units: Partial<Record<string, number>> = {
	px: TWIPS_PER_PIXEL,
	pt: 20,
	pc: 240,
	in: 1440,
	cm: 1440 / 2.54,
	mm: 144 / 2.54,
};

/** What such an element says: its style first, then its attributes. Of a side alone the other one follows. */
export function readPictureSize(
	character: string,
	attributes: Partial<Record<'style' | 'width' | 'height', string>>,
): Pick<LetterLook, 'width' | 'height'> {
	const picture = pictureOf(character);
	const [width, height] = (['width', 'height'] as const).map((side) => {
		const inStyle = new RegExp(`(?:^|[\\s;])${side}:\\s*([^;]+)`, 'i').exec(attributes.style ?? '')?.[1];
		const [, length, unit = ''] =
			/^([\d.]+)([a-z]*)$/i.exec((inStyle ?? attributes[side] ?? '').trim()) ?? [];
		return limitPictureSide(Number(length) * (units[unit.toLowerCase() || 'px'] ?? 0));
	});
	if (!picture || !(width || height)) return {};
	const ratio = picture.width / picture.height;
	return {
		width: width ?? limitPictureSide(height! * ratio),
		height: height ?? limitPictureSide(width! / ratio),
	};
}

const SMALLEST = 100;
/** More than any page has room for. */
const LARGEST = 100_000;

/** Whole twips, so that a picture can still be seen and taken hold of; nothing for what is no length. */
export function limitPictureSide(twips: number): number | undefined {
	return twips > 0 ? Math.min(LARGEST, Math.max(SMALLEST, Math.round(twips))) : undefined;
}
