/*
 * Runs the whole sync once against files held in memory and checks what the shell is handed, and
 * in what order. The files are sized and spoilt so that one run meets both size limits, a missing
 * file, a refused piece and a list of the wrong shape. A failure must end as a warning, not stop
 * what comes after it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { app } from '../../core/app';
import type { StreamRequest } from '../nativeShell';
import { accountPresetPieceBytes, syncAccountPresets } from './accountPresets';

afterEach(() => {
	vi.restoreAllMocks();
});

test('gives the shell the files of both lists that it wants, in pieces, whatever fails', async () => {
	const warnings: string[] = [];
	vi.spyOn(app.console, 'warn').mockImplementation((text) => warnings.push(text as string));
	const shared = {
		cloudproviders: [{ uri: 'p1', stamp: 7 }, { uri: 'p2' }],
		template: [
			{ uri: 'missing' },
			{ uri: 'large', stamp: 'b' },
			'no entry',
			{ uri: 'empty' },
			{ uri: 'kept' },
		],
	};
	// The keys are what `fetchStream` below answers: the `uri` for a file, the stream's name for a
	// list. `p1` is one byte over the 524288 allowed for a provider file.
	const files: Record<string, Uint8Array> = {
		sharedSettings: new TextEncoder().encode(JSON.stringify(shared)),
		userSettings: new TextEncoder().encode('[]'),
		p1: new Uint8Array(524289),
		large: new Uint8Array(accountPresetPieceBytes + 1),
		empty: new Uint8Array(),
	};
	const calls: unknown[][] = [];
	await syncAccountPresets({
		fetchStream: async ({ stream, uri }: StreamRequest) => uri ?? stream,
		async download(address) {
			if (!files[address]) throw new Error('HTTP 404');
			return files[address];
		},
		async applyList(list, group, entries) {
			calls.push([list, group, entries]);
			// `p2` is wanted but never sent, since only the first provider counts; `kept` is
			// listed but not wanted, so it isn't downloaded.
			return ['p1', 'p2', 'missing', 'large', 'empty'];
		},
		async storePart(_list, _group, uri, offset, piece) {
			calls.push([uri, offset, atob(piece).length]);
			// A refused piece ends its file: `empty` gets no `finishFile`.
			return uri !== 'empty';
		},
		async finishFile(_list, _group, uri, stamp) {
			calls.push([uri, stamp]);
			return true;
		},
	});
	expect(calls).toEqual([
		['shared', 'cloudproviders', '[{"uri":"p1","stamp":"7"}]'],
		['shared', 'template', expect.stringContaining('"kept"')],
		['large', 0, accountPresetPieceBytes],
		['large', accountPresetPieceBytes, 1],
		['large', 'b'],
		['empty', 0, 0],
	]);
	expect(warnings).toEqual([
		'Account presets: a file of the shared list failed: the file is larger than the limit',
		'Account presets: a file of the shared list failed: HTTP 404',
		'Account presets: a file of the shared list was not stored',
		'Account presets: the user list failed: the settings list is not a JSON object',
	]);
});
