/** The pictures and fonts that pages use. Clients fetch them when they come upon them. */

import { readFileSync } from 'node:fs';
import type { Image } from '@napi-rs/canvas';
import { vectorGraphics } from '../../src/protocol/vectors/pages';
import { fontFileOf } from '../layout/fonts';
import { characterAt, type Picture, pictureOf } from '../text/pictures';
import type { View } from '../View';

const pictures = new Map<number, Picture>();

/** Of a picture that is written out in its address; nothing when that can't be drawn. */
export function checksumOf(address: string): number | undefined {
	const picture = pictureOf(characterAt(address) ?? '');
	if (picture) pictures.set(picture.checksum, picture);
	return picture?.checksum;
}

/** As the renderer looks for it. */
export function imageOf(checksum: number): Image | undefined {
	return pictures.get(checksum)?.image;
}

/** What the server lacks it answers without bytes. */
export function sendGraphics({ client }: View, query: string): void {
	const fields = new URLSearchParams(query);
	const fontId = fields.get('fontid');
	if (fontId !== null) {
		const file = fontFileOf(fontId);
		const head = { fontId, ...(file && { mime: 'font/woff2' }) };
		client.sendBinary(vectorGraphics.write(head), file ? readFileSync(file) : undefined);
		return;
	}
	const checksum = Number(fields.get('checksum'));
	const [, mime, content] = /^data:([^;]+);base64,(.*)$/s.exec(pictures.get(checksum)?.address ?? '') ?? [];
	const bytes = content === undefined ? undefined : Buffer.from(content, 'base64');
	client.sendBinary(vectorGraphics.write({ checksum, mime }), bytes);
}
