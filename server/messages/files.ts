/** What leaves the document as a file, and its storing. */

import { vyxCommandResult } from '../../src/protocol/commands';
import { downloadAs, downloadReady, save } from '../../src/protocol/files';
import { error } from '../../src/protocol/session';
import { convert } from '../files/formats';
import { log } from '../log';
import type { View } from '../View';
import { on } from './handler';

export const files = [
	on(save, (view, { skipunmodified }) => {
		const success = (skipunmodified && !view.document.isModified) || view.document.save();
		view.client.send(vyxCommandResult.write({ commandName: '.vyx:Save', success }));
	}),

	on(downloadAs, (view, { filename, format, id }) => void offer(view, filename, format, id)),
];

export function exportPdf(view: View): void {
	void offer(view, view.document.name.replace(/\.[^.]*$/, '.pdf'), 'pdf', 'export');
}

/** Makes the file, which then lies ready at the document's address. */
async function offer(view: View, filename: string, format: string, id: string): Promise<void> {
	const { downloads } = view.document;
	const file = await convert(view.document, filename, format).catch((failure) => log(failure.stack));
	if (file) view.client.send(downloadReady.write({ id, downloadid: downloads.put(file), filename }));
	else view.client.send(error.write({ cmd: downloadAs.prefix, kind: 'unsupported', detail: format }));
}
