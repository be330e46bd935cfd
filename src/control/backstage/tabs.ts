/** What stands in the sidebar: first the views, then what people do with the document. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { canRun } from '../menubar/choices';
import { backstageViews } from './views';

export interface BackstageTab {
	/** Of the view that it opens; what has `run` is an action. */
	id: string;
	label: string;
	/** A name in `BackstageSVGIcons`. */
	icon?: string;
	type?: 'separator';
	visible?: boolean;
	run?: () => void;
}

/**
 * Tabs that don't apply are returned too, with `visible` false, so the order of the list doesn't
 * change. Without a document only "home", "new" and "open" can be visible.
 */
export function tabsFor(map: DocumentView): BackstageTab[] {
	const hasDocument = Boolean(map._docLayer);
	const { wopi } = map;
	// A view also needs an entry in `backstageViews`; without one its tab is hidden, whatever
	// `visible` says.
	const view = (id: string, label: string, icon: string, visible = true): BackstageTab => ({
		id,
		label,
		icon,
		visible: visible && backstageViews.has(id),
	});
	// An action shows when there is a document, `canRun` allows its id and `isHidden` is falsy. An
	// option that isn't set thus hides nothing. Unless `run` is given, the id is dispatched as it
	// is, so it has to be the name of an action.
	const action = (
		id: string,
		label: string,
		icon: string,
		isHidden: unknown,
		run = () => app.dispatcher.dispatch(id),
	): BackstageTab => ({ id, label, icon, visible: hasDocument && canRun(id) && !isHidden, run });
	return [
		view('home', _('Home'), 'lc_home.svg'),
		view('new', _('New'), 'lc_newdocument.svg'),
		view('open', _('Open'), 'lc_open.svg'),
		view('info', _('Info'), 'lc_about.svg', hasDocument),
		view('export', _('Export'), 'lc_downloadas.svg', hasDocument && !wopi.HideExportOption),
		{ id: 'actions', label: '', type: 'separator', visible: hasDocument },
		action('save', _('Save'), 'lc_save.svg', map.isReadOnlyMode() || wopi.HideSaveOption, () =>
			app.dispatcher.dispatch('save', 'filemenu'),
		),
		action('saveas', _('Save As'), 'lc_saveas.svg', wopi.UserCanNotWriteRelative, () => map.openSaveAs()),
		action('print', _('Print'), 'lc_print.svg', wopi.HidePrintOption),
		action('closeapp', _('Close'), 'lc_closedocument.svg', false),
	];
}
