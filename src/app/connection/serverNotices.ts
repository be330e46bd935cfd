/** What the server says about itself and the document beside the document's own messages. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { readTokens, unescapeToken } from '../../protocol/forms';
import { storageWarnings } from '../../protocol/session';
import { showLastingNotice } from '../lastingNotice';

export function onWarning(warning: string): void {
	if (warning === storageWarnings.fails) showLastingNotice(storageFails);
	else if (warning === storageWarnings.works) {
		const { uiManager } = app.map;
		uiManager.closeSnackbarWithLabel(storageFails);
		uiManager.showSnackbar(_('Your changes have been saved'));
	} else if (warning.startsWith('saveas:')) askToJoin(warning);
}

const storageFails = _(
	'What you write cannot be stored at the moment. Please leave this page open: the server keeps trying.',
);

/** Somebody has saved the document under another name, and the others may go along. */
function askToJoin(warning: string): void {
	const tokens = readTokens(warning);
	const name = unescapeToken(tokens.get('filename') ?? '');
	const text = _('{username} saved this document as {filename}. Do you want to join?')
		.replace('{username}', () => unescapeToken(tokens.get('username') ?? '') || _('Someone'))
		.replace('{filename}', () => name);
	app.map.uiManager.showConfirmModal('save-as-warning', '', text, _('OK'), () => joinDocument(name));
}

/** Opens the document of that name from the same place. */
export function joinDocument(name: string): void {
	const { options } = app.map;
	options.doc = options.doc.replace(/[^/]*$/, encodeURIComponent(name));
	app.map.loadDocument();
}

/** How long the server took for each stage of the load, in microseconds of its steady clock. */
export function readTimings(line: string): Record<string, number> {
	const timings: Record<string, number> = {};
	for (const [stage, time] of readTokens(line)) {
		if (time !== '' && Number.isFinite(Number(time))) timings[stage] = Number(time);
	}
	return timings;
}
