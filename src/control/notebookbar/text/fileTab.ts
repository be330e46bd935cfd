/** The document as a file: where it is kept, in which forms it leaves, and whose it is. */

import { Params } from '../../../app/Params';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { DocumentView } from '../../../map/DocumentView';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import {
	bigAction,
	commandItems,
	separator,
	smallAction,
	stacked,
	stayingTip,
	toolbox,
	when,
} from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Chooses the items from what the host allows in map.wopi, from flags on window and from a
 * preference, all read during the call. Most choices are made in the list itself; sharing, maySign
 * and downloadLabel settle the ones that need several values. A setting that changes later shows
 * only after another call.
 */
export function fileTab(): WidgetJSON[] {
	const { small, big } = commandItems('text');
	const { map } = app;
	const { wopi } = map;
	// The host's flags say what is forbidden or hidden, so one that is not set leaves the item in.
	const maySaveAs = !wopi.UserCanNotWriteRelative;
	const mayExport = !wopi.HideExportOption;
	// Chooses between a menu of formats and a single button for saving under another name; the
	// list below never offers both.
	const isGrouped = window.prefs.get('saveAsMode') === 'group';
	// The command is the part of the id before the colon: 'saveas:SaveAsMenu' gives 'saveas'.
	// Values in further come last and win over the ones above.
	const formats = (id: string, text: string, accessibility: KeyTip, further = {}): WidgetJSON => ({
		id,
		type: 'exportmenubutton',
		command: id.split(':')[0],
		text,
		accessibility,
		...further,
	});
	const hasLabel = map.securityLabel.isSupported;
	// Small if the security label is to stand with it in a stack, big if it stands alone in a box.
	const properties = (hasLabel ? small : big)('properties', 'SetDocumentProperties', keyTip('FP', 'I'), {
		text: _('Properties'),
	});
	// Export As needs both permissions, to save a copy and to export, while downloading needs only
	// the second.
	return [
		...when(
			!wopi.HideSaveOption && !map.isReadOnlyMode(),
			box(commandItems().big('file-save', 'Save', keyTip('SV'))),
		),
		...when(maySaveAs && isGrouped, formats('saveas:SaveAsMenu', _('Save As'), keyTip('SA'))),
		...when(maySaveAs && !isGrouped, big('file-saveas', 'SaveAs', keyTip('SA'))),
		...when(
			maySaveAs && mayExport,
			formats('exportas:ExportAsMenu', _('Export As'), keyTip('EA'), { class: 'vyxexportas' }),
		),
		...sharing(Boolean(wopi.EnableShare), Params.revHistoryEnabled),
		...when(!wopi.HidePrintOption, big('print', 'Print', keyTip('P', 'P'))),
		...when(window.enableMacrosExecution, toolbox(big('runmacro', 'RunMacro', keyTip('Z')))),
		...when(
			mayExport,
			formats('downloadas:DownloadAsMenu', downloadLabel(), keyTip('A', 'M'), { class: 'vyxdownloadas' }),
		),
		separator('file-downloadas'),
		...when(!wopi.HideRepairOption, {
			...box(bigAction('repair', _('Repair'), keyTip('RF'), { class: 'vyxrepair' })),
			vertical: 'true',
		}),
		hasLabel
			? stacked(
					properties,
					small('securitylabel', 'SecurityLabel', keyTip('SL'), { text: _('Security Label') }),
				)
			: box(properties),
		...when(maySign(map), box(big('signature', 'Signature', keyTip('GN'), { text: _('Signature') }))),
		...when(
			wopi._supportsRename() && wopi.UserCanRename,
			box(bigAction('renamedocument', _('Rename'), keyTip('RN'), { class: 'vyxRenameDocument' })),
		),
		// There is no way back from it.
		...when(window.wasmEnabled && !window.ThisIsTheEmscriptenApp, {
			type: 'container',
			children: [
				separator('file-renamedocument'),
				bigAction('togglewasm', _('Go Offline'), keyTip('GO'), { class: 'togglewasm' }),
			],
		}),
		...when(
			app.QFUtil.canOpenSettings(),
			separator('file-properties'),
			big('settings-dialog', 'Settings', stayingTip('T'), { text: _('Options') }),
		),
	];
}

function box(item: WidgetJSON): WidgetJSON {
	return { type: 'container', children: [item] };
}

/** Two of them stand one above the other. */
function sharing(isShared: boolean, hasHistory: boolean): WidgetJSON[] {
	// Leaves early so that no two separators stand around an empty container.
	if (!isShared && !hasHistory) return [];
	// With both items they are small, labelled inline and vertical; a single one is big and its
	// container gets vertical 'false'.
	const item = isShared && hasHistory ? smallAction : bigAction;
	const further = { inlineLabel: isShared && hasHistory };
	const items = [
		...when(
			isShared,
			item('ShareAs', _('Share'), keyTip('SH'), { class: 'vyxShareAs', command: 'shareas', ...further }),
		),
		...when(
			hasHistory,
			item('Rev-History', _('See History'), keyTip('RH'), {
				class: 'vyxRev-History',
				command: 'rev-history',
				...further,
			}),
		),
	];
	// The closing separator is named after the last item: 'file-revhistory' whenever there is a
	// history, otherwise 'file-shareas'.
	return [
		separator('file-exportas'),
		{ type: 'container', vertical: String(items.length > 1), children: items },
		separator(hasHistory ? 'file-revhistory' : 'file-shareas'),
	];
}

/** Who has neither a service nor a certificate can't. */
function maySign({ _viewInfo, _docLayer, eSignature }: DocumentView): boolean {
	if (!window.documentSigningEnabled) return false;
	// With a signing service the user's own certificate is not looked at.
	if (eSignature) return true;
	// The view id may not be set yet; -1 stands in for it, and the empty object keeps the
	// destructuring from throwing if no view is found.
	const { userprivateinfo: own } = _viewInfo.get(_docLayer._viewId ?? -1) ?? {};
	// Without private info the answer is true. With it, both certificate and key must be there and
	// not empty.
	return !own || Boolean(own.SignatureCert && own.SignatureKey);
}

function downloadLabel(): string {
	// In a browser it is a download; in the apps the wording depends on whether it is the Windows
	// one.
	if (!window.ThisIsAnApp) return _('Download');
	return window.ThisIsTheWindowsApp ? _('Export as') : _('Save As');
}
