/** What happens when somebody chooses an entry: a command for the engine, or an action of the client. */

import { app } from '../../core/app';
import { Dispatcher } from '../../map/commands/Dispatcher';
import type { DocumentView } from '../../map/DocumentView';
import { isChecked } from './links';
import type { Menubar } from './Menubar';

interface OwnAction {
	run(map: DocumentView): void;
	/** Not on every page is there something to run. */
	isThere?(map: DocumentView): unknown;
}

/** Entries that the dispatcher knows by another name. */
const otherNames = new Map([
	['insertgraphic', 'localgraphic'],
	['insertgraphicremote', 'remotegraphic'],
	['presentation-in-console', 'presenterconsole'],
	['closedocument', 'closeapp'],
	['last-mod', 'rev-history'],
	['recsearch', 'showsearchbar'],
	['find', 'home-search'],
	['showresolved', '.vyx:ShowResolvedAnnotations'],
	['acceptalltrackedchanges', '.vyx:AcceptAllTrackedChanges'],
	['rejectalltrackedchanges', '.vyx:RejectAllTrackedChanges'],
]);

const ownActions = new Map<string, OwnAction>([
	['file', { run: (map) => map.backstageView?.show(), isThere: (map) => map.backstageView }],
	['save', { run: () => app.dispatcher.dispatch('save', 'filemenu') }],
	['saveas', { run: (map) => map.openSaveAs() }],
	['settings-dialog', { run: (map) => map.settings?.showSettingsDialog(), isThere: (map) => map.settings }],
	['fullscreen', { run: () => app.util.toggleFullScreen() }],
	['zoomin', { run: (map) => map.getZoom() < map.getMaxZoom() && app.dispatcher.dispatch('zoomin') }],
	['zoomout', { run: (map) => map.getZoom() > map.getMinZoom() && app.dispatcher.dispatch('zoomout') }],
	['about', { run: (map) => map.aboutDialog?.show(), isThere: (map) => map.aboutDialog }],
	['feedback', { run: (map) => map.feedback?.showFeedbackDialog(), isThere: (map) => map.feedback }],
	[
		'latestupdates',
		{
			run: ({ welcome }) => {
				if (window.detect(window.features.welcomeSlideshow)) welcome?.showWelcomeSlideshow();
				else welcome?.showWelcomeDialog();
			},
			isThere: (map) => map.welcome,
		},
	],
]);

/** Whether anything would happen. Features that are loaded later or not offered here have no entries. */
export function canRun(id: string): boolean {
	const own = ownActions.get(id);
	if (own) return !own.isThere || Boolean(own.isThere(app.map));
	return Dispatcher.current().hasAction(otherNames.get(id) ?? id);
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
		if (own) own.run(this._map!);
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
