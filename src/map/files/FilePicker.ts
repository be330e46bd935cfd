/** The engine's requests for a file of the user's, one at a time. */

import type { InsertedFile } from './FileInserter';

export class FilePicker {
	/** The request that the next chosen file answers. */
	private _openId?: string;

	constructor(
		private readonly _take: (id: string, file: InsertedFile) => void,
		private readonly _decline: (id: string) => void,
	) {}

	listen(signal: AbortSignal): void {
		const input = findInput();
		input?.addEventListener('change', () => this._onChange(input), { signal });
		input?.addEventListener('cancel', () => this._close(), { signal });
	}

	/** Has the user choose. The engine asks for one file at a time, so an older request is over. */
	open({ id, filters = [] }: { id: string; filters?: string[] }): void {
		this._close();
		const input = findInput();
		if (!input) {
			this._decline(id);
			return;
		}
		input.accept = extensionsOf(filters).join(',');
		this._openId = id;
		input.click();
	}

	private _onChange(input: HTMLInputElement): void {
		const file = input.files?.[0];
		// The same file can be chosen again.
		input.value = '';
		const id = this._openId;
		if (!file || id === undefined) {
			this._close();
			return;
		}
		this._openId = undefined;
		this._take(id, file);
	}

	/** The open request gets no file. */
	private _close(): void {
		if (this._openId !== undefined) this._decline(this._openId);
		this._openId = undefined;
	}
}

function findInput(): HTMLInputElement | null {
	return document.getElementById('filepicker') as HTMLInputElement | null;
}

/** ".png" and ".jpg" for "*.png; *.jpg"; none when every file will do. */
function extensionsOf(filters: readonly string[]): string[] {
	return filters
		.flatMap((filter) => filter.split(';'))
		.map((pattern) => pattern.trim())
		.filter((pattern) => pattern.startsWith('*.') && pattern.length > 2 && pattern !== '*.*')
		.map((pattern) => pattern.slice(1));
}
