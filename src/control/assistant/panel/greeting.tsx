/*
 * Makes the greeting element and the question text for a document view. The greeting takes its
 * sentence from the local hour and sets the first name, where one is usable, in a span at the
 * place of {0}. The question depends on the document type alone.
 */
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import type { DocumentView } from '../../../map/DocumentView';

/** By the time of the day, and by name where there is one. */
export function makeGreeting(map: DocumentView): HTMLElement {
	const name = firstNameOf(map);
	const hour = new Date().getHours();
	let text = name ? _('Good evening, {0}') : _('Good evening');
	if (hour >= 5 && hour < 12) text = name ? _('Good morning, {0}') : _('Good morning');
	else if (hour >= 12 && hour < 18) text = name ? _('Good afternoon, {0}') : _('Good afternoon');
	// "Good morning, {0}" gives "Good morning, " and an empty end. Without a name there is no {0},
	// so only one piece comes back and the default fills in for the second.
	const [before, after = ''] = text.split('{0}');
	return (
		<p class="aichat-greeting">
			{before}
			{name && <span class="aichat-greeting-name">{name}</span>}
			{after}
		</p>
	) as HTMLElement;
}

/** The server has names of its own for those who have none. */
function firstNameOf(map: DocumentView): string {
	if (map.wopi.IsAnonymousUser || map.welcome?.isGuest()) return '';
	const name = map.getViewName(map._docLayer?._viewId ?? -1)?.trim() ?? '';
	// "UnknownUser" must be the whole name, while "LocalUser#" counts as a mere beginning.
	return /^(?:UnknownUser$|LocalUser#)/.test(name) ? '' : name.split(/\s/)[0];
}

export function questionFor(map: DocumentView): string {
	switch (map.getDocType()) {
		case 'spreadsheet':
			return _('What would you like to do with this spreadsheet?');
		case 'presentation':
			return _('What would you like to do with this presentation?');
		case 'drawing':
			return _('What would you like to do with this drawing?');
		default:
			return _('What would you like to do with this document?');
	}
}
