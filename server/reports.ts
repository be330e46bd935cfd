/**
 * What the views of a document are told. After each message that was handled, `tellViews` has every view compare
 * what its client knows with how things stand, and send the differences.
 */

import { stateChanged } from '../src/protocol/commands';
import { signatureStatus } from '../src/protocol/notices';
import { editor } from '../src/protocol/parts';
import {
	canonicalIdChange,
	type DocumentStatus,
	statusUpdate,
	type ViewInfo,
	viewInfo,
} from '../src/protocol/session';
import { invalidateTiles } from '../src/protocol/tiles';
import type { OpenDocument } from './OpenDocument';
import { tellOfPages } from './objects/pages';
import { signingServer } from './signing/SigningService';
import { joinStates, type States, type View } from './View';

/** The colours of the views, in turn. */
const colours = [0x116ade, 0xc0392b, 0x1e8449, 0x8e44ad, 0xc15100, 0x007f76, 0xb03a7a, 0x5d6d7e, 0x7d6608];

export function statusFor(view: View): DocumentStatus {
	return { type: view.document.type, viewid: view.id, ...view.document.statusFor(view) };
}

/** Views that show the same share their tiles. */
export function canonicalIdOf({ id, onDark, showsCodes }: View): string {
	const canonicalid = String(1 + Number(onDark) + 2 * Number(showsCodes));
	return canonicalIdChange.write({ viewid: String(id), canonicalid, state: '0' });
}

/** Tells everybody who is here. */
export function tellOfViews(document: OpenDocument): void {
	const everybody = [...document.views.values()].map(
		({ id, userName, isReadOnly, isParked }): ViewInfo => ({
			id,
			userid: userName,
			username: userName,
			userextrainfo: {},
			color: colours[(id - 1) % colours.length],
			readonly: isReadOnly ? '1' : '0',
			parked: isParked ? 'true' : 'false',
		}),
	);
	for (const { id, client } of document.views.values()) {
		// Each hears in its own record where it can sign.
		const records = everybody.map((record) =>
			record.id === id ? { ...record, serverprivateinfo: signingServer } : record,
		);
		client.send(viewInfo.write(records));
	}
}

/** The page of a view has no connection, and is likely to come back. */
export function waitForPage(view: View): void {
	const { document } = view;
	view.park(() => {
		document.leave(view);
		tellOfViews(document);
	});
	tellOfViews(document);
}

/** Tells a new view where the others are. */
export function tellOfOthers(view: View): void {
	const { views, editor: latest } = view.document;
	if (latest !== undefined) view.client.send(editor.write(String(latest)));
	for (const other of views.values()) {
		if (other !== view) for (const line of other.introduce(view.mode)) view.client.send(line);
	}
}

/** Tells all views what is new since the message of `author` was handled. */
export function tellViews(document: OpenDocument, author: View, wasInput: boolean): void {
	tellOfChange(document);
	if (document.isEdited && document.editor !== author.id) {
		document.editor = author.id;
		for (const { client } of document.views.values()) client.send(editor.write(String(author.id)));
	}
	const { isEdited } = document;
	document.isEdited = false;
	document.noteWriters(author);
	// Ahead of all carets: one would stand beside a letter that isn't there yet.
	const changed = document.takeChangedParts();
	for (const view of document.views.values()) tellOfPages(view, changed);
	const { states } = document;
	for (const view of document.views.values()) {
		view.tell(author, wasInput);
		tellOfStates(view, states);
		tellOfSignature(view);
		for (const dialog of view.dialogs.values()) dialog.onDocumentChange();
		view.proxies.tellListeners(isEdited);
	}
}

/** What looks different, and which parts there are. */
export function tellOfChange(document: OpenDocument): void {
	const { changedAreas, outline, toldOutline, views } = document;
	for (const area of changedAreas.splice(0)) {
		// Its sheet may have been deleted since.
		if (!document.hasPart(area.part)) continue;
		const wid = document.nextNumber();
		for (const { client, mode, twipsPerPixel } of views.values()) {
			if (mode !== (area.mode ?? mode)) continue;
			const { part, left: x, right, top: y, bottom } = document.areaOnTiles(area, twipsPerPixel);
			client.send(invalidateTiles.write({ part, x, y, width: right - x, height: bottom - y, wid, mode }));
		}
	}
	if (outline === toldOutline) return;
	document.toldOutline = outline;
	for (const view of views.values()) view.client.send(statusUpdate.write(statusFor(view)));
}

/** `shared` are those that are the same for everybody. */
function tellOfStates({ told, client, states, switches }: View, shared: States): void {
	told.states ??= {};
	for (const [commandName, state] of [...switches, ...Object.entries(joinStates(shared, states))]) {
		const isPlain = typeof state !== 'object';
		const known = isPlain ? state : JSON.stringify(state);
		if (told.states[commandName] === known) continue;
		told.states[commandName] = known;
		client.send(stateChanged.write({ commandName, state: isPlain ? String(state) : state }));
	}
}

function tellOfSignature(view: View): void {
	const { signature } = view.document;
	if (!signature) return;
	const status = signature.isCurrent ? `Signed by ${signature.by}` : 'Changed since it was signed';
	view.sendNews(signatureStatus.write(status));
}
