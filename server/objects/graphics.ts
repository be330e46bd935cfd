/** The pictures and fonts that pages use. Clients fetch them when they come upon them. */

import { readFileSync } from 'node:fs';
import type { Image } from '@napi-rs/canvas';
import { vectorGraphics } from '../../src/protocol/vectors/pages';
import { fontFileOf } from '../layout/fonts';
import { log } from '../log';
import { characterAt, pictureOf, pictureWith } from '../text/pictures/pictures';
import type { View } from '../View';
import { sendScenePicture } from './scenes/pictures';

/** Of a picture that is written out in its address; nothing when that can't be drawn. */
export function checksumOf(address: string): number | undefined {
	const picture = pictureOf(characterAt(address) ?? '');
	if (!picture) log(`No picture that can be drawn: ${address.slice(0, 60)}`);
	return picture?.checksum;
}

/** Stored primitives hold their pictures; clients fetch them. */
export function withChecksums<Drawn extends object>(primitives: readonly Drawn[]): readonly Drawn[] {
	return JSON.parse(JSON.stringify(primitives), (_, value) => {
		if (typeof value?.file !== 'string') return value;
		const { file, ...rest } = value;
		return { ...rest, checksum: checksumOf(file) };
	});
}

/** As the renderer looks for it, which knows drawings that stay sharp by their address. */
export function imageOf(checksum: number): Image | undefined {
	const { image, address } = pictureWith(checksum) ?? {};
	if (image && typeof image.src !== 'string') Object.defineProperty(image, 'src', { value: address });
	return image;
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
	const scene = fields.get('picture');
	if (scene !== null) {
		sendScenePicture({ client }, scene, fields);
		return;
	}
	const checksum = Number(fields.get('checksum'));
	const [, mime, content] = /^data:([^;]+);base64,(.*)$/s.exec(pictureWith(checksum)?.address ?? '') ?? [];
	const bytes = content === undefined ? undefined : Buffer.from(content, 'base64');
	client.sendBinary(vectorGraphics.write({ checksum, mime }), bytes);
}
