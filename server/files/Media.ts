/** The videos and sounds in a document: players fetch them from its address, piece by piece. */

import { randomUUID } from 'node:crypto';
import { DOWNLOAD_PATH } from '../../src/protocol/address';
import { escapeToken } from '../../src/protocol/forms';
import type { Download } from './formats';

/** How files of each type begin. */
const beginnings: [type: string, beginning: RegExp][] = [
	['video/mp4', /^....ftyp/s],
	['video/webm', /^.E\xdf\xa3/s],
	['video/ogg', /^OggS.{22,250}theora/s],
	['audio/ogg', /^OggS/],
	['audio/mpeg', /^(?:ID3|\xff[\xf2\xf3\xfb])/],
	['audio/wav', /^RIFF....WAVE/s],
];

/** The address that holds such a file; nothing for other files. */
export function mediaAddress(file: Uint8Array): string | undefined {
	const bytes = Buffer.from(file);
	const start = bytes.toString('latin1', 0, 300);
	const [type] = beginnings.find(([, beginning]) => beginning.test(start)) ?? [];
	return type && `data:${type};base64,${bytes.toString('base64')}`;
}

export const isMedia = (address: string): boolean => /^data:(?:video|audio)\//.test(address);
export const typeOfMedia = (address: string): string => /^data:([^;,]*)/.exec(address)?.[1] ?? '';

export class Media {
	private readonly names = new Map<string, string>();
	private readonly files = new Map<string, Download>();

	/** `document` is the name of its file. */
	constructor(private readonly document: string) {}

	/** Where players find it. Files elsewhere stay there. */
	urlOf(address: string): string {
		const [, type, content] = /^data:([^;,]+);base64,(.*)$/s.exec(address) ?? [];
		if (content === undefined) return address;
		const name = this.names.get(address) ?? randomUUID();
		if (!this.names.has(address)) {
			this.names.set(address, name);
			this.files.set(name, {
				filename: type.replace('/', '.'),
				type,
				content: Buffer.from(content, 'base64'),
			});
		}
		return `/vexa/${escapeToken(`samples/${this.document}`)}${DOWNLOAD_PATH}${name}?attachment=0`;
	}

	get(name: string): Download | undefined {
		return this.files.get(name);
	}
}
