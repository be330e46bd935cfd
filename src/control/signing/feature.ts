/** Loaded where the server lets people sign documents. */

import { type ActionRow, addActions } from '../../app/actionTable';
import { app } from '../../core/app';
import { publishIn } from '../../core/publishIn';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { signatureCommand } from '../../protocol/signing';
import { ESignature } from './ESignature';
import { ESignatureDialog } from './ESignatureDialog';
import * as names from './names';

declare global {
	interface Window {
		vexa: object;
	}
}

const actions: ActionRow[] = [
	['insert-signatureline', insertSignatureLine],
	// What menus and ribbon call so is the engine's own way of signing where there is no service.
	[
		signatureCommand,
		() => (app.map.eSignature ? insertSignatureLine() : app.map.sendVyxCommand(signatureCommand)),
	],
];

export function startSigning(map: DocumentView): void {
	addActions(actions);
	// What `src/publish.ts` offers to extensions and the console; these come later.
	publishIn('vexa', { ESignature: Object.assign(ESignature, names), ESignatureDialog });
	map.on('updateviewslist', () => followService(map), map.signal);
	followService(map);
}

/** The server tells each person where the service is, and only them. */
function followService(map: DocumentView): void {
	const { serverprivateinfo: own } = map._viewInfo.get(map._docLayer._viewId ?? -1) ?? {};
	if (!own?.ESignatureBaseUrl || map.eSignature) return;
	map.eSignature = new ESignature(map, own.ESignatureBaseUrl, own.ESignatureClientId ?? '');
	map.uiManager.commandBars?.refreshLayouts();
}

function insertSignatureLine(): void {
	const { map } = app;
	const { eSignature: signing } = map;
	if (!signing) {
		map.sendVyxCommand('.vyx:InsertSignatureLine');
		return;
	}
	if (!map.stateChangeHandler.statusOf('.vyx:InsertSignatureLine').isEnabled) {
		signing.insert();
		return;
	}
	map.sendVyxCommand('.vyx:InsertSignatureLine', { External: { type: 'boolean', value: true } });
	map.uiManager.showSnackbar(
		_('The signature line can now be moved or resized as needed.'),
		_('Finish electronic signing'),
		() => signing.insert(),
		-1,
	);
}
