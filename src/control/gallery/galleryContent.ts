/** What stands in the dropdown of a gallery: all its views, and for some galleries what else can be done there. */

import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { DropdownEntry } from '../jsdialog/dropdown/DropdownEntry';

/** With the views as the server last described them. */
export function galleryContent(views: (WidgetJSON | undefined)[]): DropdownEntry[] {
	const entries = views.flatMap((view) => (view ? [json(view.id!, view)] : []));
	const more = views.length === 1 && actions.get(views[0]?.id ?? '');
	return more ? [...entries, ...more()] : entries;
}

function json(name: string, content: WidgetJSON): DropdownEntry {
	return { id: `dropdown-entry-${name}`, type: 'json', content };
}

/** It reports its press, on which the dropdown closes. */
function action(name: string, content: Omit<WidgetJSON, 'type'>): DropdownEntry {
	return json(name, { ...content, type: 'toolitem', class: 'ui-gallery-action', inlineLabel: true });
}

function separator(name: string, id: string): DropdownEntry {
	return json(name, { id, type: 'separator', orientation: 'horizontal' });
}

/** By the id of the gallery's only view. */
const actions = new Map<string, () => DropdownEntry[]>([
	[
		'stylesview',
		() => [
			separator('stylesview', 'iconview-button-separator'),
			action('more', {
				id: 'format-style-list-dialog',
				text: _('Open Styles Sidebar'),
				command: 'showstylelistdeck',
				icon: 'lc_stylepreviewmore.svg',
				enabled: app.dispatcher.actionsMap.has('showstylelistdeck'),
			}),
		],
	],
	[
		'tablestyles_design',
		() => [
			separator('tablestyles-separator', 'tablestyles-actions-separator'),
			tableAction('new-table-style', _('New Table Style...'), 'NewTableStyle'),
			tableAction('clear-table-style', _('Clear Style'), 'ClearTableStyle'),
		],
	],
]);

function tableAction(id: string, text: string, name: string): DropdownEntry {
	const command = `.vyx:${name}`;
	return action(id, {
		id,
		text,
		command,
		icon: `lc_${name.toLowerCase()}.svg`,
		enabled: app.map.stateChangeHandler.statusOf(command).isEnabled,
	});
}
