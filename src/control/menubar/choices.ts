/** What happens when somebody chooses an entry: a command for the engine, or an action of the client. */

import { app } from '../../core/app';
import { Dispatcher } from '../../map/commands/Dispatcher';
import type { DocumentView } from '../../map/DocumentView';
import { isChecked } from './links';
import type { Menubar } from './Menubar';

/** Entries that the dispatcher knows by another name. */
const otherNames = new Map([
	['settings-dialog', '.vyx:Settings'],
	['insertgraphic', 'localgraphic'],
	['insertgraphicremote', 'remotegraphic'],
	['presentation-in-console', 'presenterconsole'],
	['closedocument', 'closeapp'],
	['last-mod', 'rev-history'],
	['recsearch', 'showsearchbar'],
	['find', 'home-search'],
	['online-help', '.vyx:OnlineHelp'],
	['keyboard-shortcuts', '.vyx:KeyboardShortcuts'],
	['forum', '.vyx:ForumHelp'],
	['report-an-issue', '.vyx:ReportIssue'],
	['latestupdates', '.vyx:LatestUpdates'],
	['feedback', '.vyx:Feedback'],
	['about', '.vyx:About'],
]);

const dispatch = (action: string, data?: unknown) => () => app.dispatcher.dispatch(action, data);

const ownActions = new Map<string, (map: DocumentView) => void>([
	['file', (map) => map.backstageView?.toggle()],
	['save', dispatch('save', 'filemenu')],
	['saveas', (map) => map.openSaveAs()],
	['fullscreen', () => app.util.toggleFullScreen()],
	['zoomin', (map) => map.getZoom() < map.getMaxZoom() && app.dispatcher.dispatch('zoomin')],
	['zoomout', (map) => map.getZoom() > map.getMinZoom() && app.dispatcher.dispatch('zoomout')],
	['showresolved', dispatch('.vyx:ShowResolvedAnnotations')],
	['acceptalltrackedchanges', dispatch('.vyx:AcceptAllTrackedChanges')],
	['rejectalltrackedchanges', dispatch('.vyx:RejectAllTrackedChanges')],
]);

/** Whether the client has the action. One that belongs to a feature that isn't there has no entry either. */
export function canRun(id: string): boolean {
	const name = otherNames.get(id) ?? id;
	const { actionsMap } = Dispatcher.current();
	return ownActions.has(id) || actionsMap.has(name) || Dispatcher.isOfFamily(name);
}

export const choices = {
	/** The document takes the keyboard first, so that a field or window that the entry opens keeps it. */
	_onItemSelected(this: Menubar, _event: Event, link: HTMLElement): void {
		const { type } = link.dataset;
		if (!type) return;
		if (!window.mode.isSmallScreenDevice()) this._map!.focus();
		if (type === 'vyxcommand') this._sendCommand(link);
		else this._executeAction(link);
	},

	_sendCommand(this: Menubar, link: HTMLElement): void {
		const command = link.dataset.vyx!;
		if (/^\.vyx:InsertPage(Header|Footer)/.test(command)) {
			this._map!.sendVyxCommand(`${command}On:bool=${!isChecked(link)}`);
		} else if (command.startsWith('.vyx:SlideMasterPage') && isChecked(link)) {
			this._map!.sendVyxCommand('.vyx:CloseMasterView');
		} else app.dispatcher.dispatch(command);
	},

	/** For an entry on the page, or for a row of the phone's wizard. */
	_executeAction(this: Menubar, itNode: HTMLElement | undefined, itWizard?: { id?: string }): void {
		const id = (itNode ? itNode.dataset.id : itWizard?.id) ?? '';
		const own = ownActions.get(id);
		if (own) own(this._map!);
		else if (canRun(id)) app.dispatcher.dispatch(otherNames.get(id) ?? id);
		else app.console.warn(`Menubar: unknown action for id: ${id}`);
		if (itNode?.dataset.postmessage) {
			this._map!.fire('postMessage', { msgId: 'Clicked_Button', args: { Id: id } });
		}
	},

	/** For callers that have no entry at hand. */
	executeMenuAction(this: Menubar, id: string): void {
		this._executeAction(undefined, { id });
	},

	_onKeyDown(this: Menubar, event: KeyboardEvent): void {
		const isPlain = !event.shiftKey && !event.ctrlKey && !event.altKey;
		if (event.key === 'Enter') {
			event.preventDefault();
			(event.target as HTMLElement).click();
		} else if (event.key === 'Escape') this._widget?.dismiss();
		else if (event.key === 'F1' && isPlain) {
			event.preventDefault();
			this.executeMenuAction('online-help');
		}
	},
};
