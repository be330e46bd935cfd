/** The ways of looking at a text: one column of pages, several, or two versions side by side. */

import { app } from '../../core/app';
import { vyx } from '../../protocol/input';
import { viewMode } from '../../protocol/parts';
import { type ActionRow, inDocuments } from '../actionTable';
import { RenderManager } from '../tiles/RenderManager';
import type { ViewLayoutBase } from './ViewLayoutBase';
import { TileMode, ViewLayoutCompareChanges } from './ViewLayoutCompareChanges';
import { ViewLayoutMultiPage } from './ViewLayoutMultiPage';
import { ViewLayoutPennar } from './ViewLayoutPennar';

type Changes = 'inline' | 'sidebyside' | 'hidden';

export const textViewActions: ActionRow[] = inDocuments(
	['text'],
	[
		['multipageview', switchPages],
		['comparechanges', switchComparison],
		['viewchanges-inline', () => showChanges('inline')],
		['viewchanges-sidebyside', showSideBySide],
		['viewchanges-hidden', () => showChanges('hidden')],
	],
);

export const isComparing = () => app.activeDocument.activeLayout instanceof ViewLayoutCompareChanges;

function switchPages(): void {
	if (isComparing()) {
		showOneColumn();
		tellOfChanges('inline');
	}
	const isOn = app.activeDocument.activeLayout instanceof ViewLayoutMultiPage;
	install(isOn ? new ViewLayoutPennar() : new ViewLayoutMultiPage());
	app.activeDocument.activeLayout.adjustViewZoomLevel();
	tellState('multipageview', !isOn);
	app.activeDocument.activeLayout.sendClientVisibleArea();
	// The host keeps it for the next time; an app has none.
	if (!window.ThisIsAnApp) app.socket.sendMessage(viewMode.write({ mode: isOn ? 'normal' : 'multipage' }));
}

function switchComparison(): void {
	if (isComparing()) showOneColumn();
	else compare();
}

function showSideBySide(): void {
	if (isComparing()) return;
	compare();
	tellOfChanges('sidebyside');
}

function showChanges(how: 'inline' | 'hidden'): void {
	showOneColumn();
	const areShown = app.map.stateChangeHandler.statusOf('.vyx:ShowTrackedChanges').isOn === true;
	if (areShown !== (how === 'inline')) app.map.sendVyxCommand('.vyx:ShowTrackedChanges');
	tellOfChanges(how);
}

function compare(): void {
	tellState('comparechanges', true);
	if (app.activeDocument.activeLayout instanceof ViewLayoutMultiPage) tellState('multipageview', false);
	switchEngine();
	// Ahead of the layout's first request, or it would ask for the tiles of the normal view.
	app.activeDocument.activeModes = [TileMode.LeftSide, TileMode.RightSide];
	install(new ViewLayoutCompareChanges());
	app.activeDocument.activeLayout.adjustViewZoomLevel();
}

/** Back from the comparison; elsewhere nothing happens. */
function showOneColumn(): void {
	if (!isComparing()) return;
	tellState('comparechanges', false);
	switchEngine();
	app.activeDocument.activeModes = [0];
	install(new ViewLayoutPennar());
	RenderManager.redraw();
	app.map._docLayer._fitWidthZoom(undefined, undefined, true);
	app.activeDocument.activeLayout.sendClientVisibleArea();
}

function install(layout: ViewLayoutBase): void {
	app.activeDocument.activeLayout = layout;
	RenderManager.layoutChanged();
	app.sectionContainer.requestReDraw();
}

/** The engine draws the two versions only while they are looked at. */
function switchEngine(): void {
	app.socket.sendMessage(vyx.write({ command: '.vyx:RedlineRenderMode' }));
}

export function tellOfChanges(how: Changes): void {
	for (const choice of ['inline', 'sidebyside', 'hidden']) tellState(`viewchanges-${choice}`, choice === how);
	tellState('viewchanges', how !== 'hidden');
}

function tellState(commandName: string, on: boolean): void {
	app.map.fire('commandstatechanged', { commandName, state: String(on) });
}
