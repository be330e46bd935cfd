/** What people have uploaded. On the disk each lies under a number, as their names may be anything. */

import { existsSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { writeWhole } from '../writeWhole';

/** Their paths begin with it. */
export const UPLOADS = '/uploads/';

export class Uploads {
	/** Files by names. */
	private readonly files: Map<string, string>;
	private readonly index: string;

	constructor(private readonly folder: string) {
		this.index = join(folder, 'uploads.json');
		this.files = new Map(existsSync(this.index) ? JSON.parse(readFileSync(this.index, 'utf8')) : []);
	}

	get all(): [name: string, file: string][] {
		return [...this.files];
	}

	fileOf(name: string): string | undefined {
		return this.files.get(name);
	}

	/** One whose name is taken gets a number: somebody may be writing in the other. */
	add(name: string, content: Uint8Array): void {
		const ending = extname(name);
		const start = name.slice(0, name.length - ending.length);
		const titleOf = (number: number) => (number > 1 ? `${start} ${number}${ending}` : name);
		const fileOf = (number: number) => `upload-${number}${/^\.\w{1,20}$/.test(ending) ? ending : ''}`;
		const title = firstFree(1, titleOf, (title) => this.files.has(title));
		const file = firstFree(this.files.size + 1, fileOf, (file) => existsSync(join(this.folder, file)));
		writeWhole(join(this.folder, file), content);
		writeWhole(join(this.folder, `${file}.title`), title);
		this.files.set(title, file);
		writeWhole(this.index, JSON.stringify(this.all));
	}
}

function firstFree(
	from: number,
	nameOf: (number: number) => string,
	isTaken: (name: string) => boolean,
): string {
	let number = from;
	while (isTaken(nameOf(number))) number++;
	return nameOf(number);
}
