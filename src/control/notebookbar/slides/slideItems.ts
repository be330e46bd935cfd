/** What is done with whole slides, or with pages of drawings. Several tabs have it. */

import { _VYX } from '../../../app/commandTexts/commandLabel';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { KeyTip, WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, smallAction, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

export const isPresentation = () => app.map.getDocType() === 'presentation';

/** Slides and pages have commands of their own names. */
export function labelOf(ofSlide: string, ofPage: string): string {
	return _VYX(`.vyx:${isPresentation() ? ofSlide : ofPage}`, 'presentation');
}

/** Slides begin with a layout. */
export function newSlide(tab: string, letters: string): WidgetJSON {
	const { menu, big } = commandItems('presentation');
	const text = labelOf('InsertSlide', 'InsertPage');
	if (!isPresentation()) return big(`${tab}-insert-page`, 'InsertPage', keyTip(letters), { text });
	return menu(`${tab}-insert-page:NewSlideLayoutMenu`, 'InsertPage', stayingTip(letters), {
		text,
		applyCallback: 'insertpage',
	});
}

/** The client asks before it deletes several. */
export function deletion(tab: string, accessibility: KeyTip): WidgetJSON {
	return smallAction(`${tab}-delete-page`, labelOf('DeleteSlide', 'DeletePage'), accessibility, {
		command: 'deletepage',
		stateCommand: '.vyx:DeletePage',
	});
}

/** The two take turns in one place. */
export function hiding(
	tab: string,
	item: 'small' | 'big',
	letters: Record<'hide' | 'show', string>,
): WidgetJSON[] {
	const button = commandItems('presentation')[item];
	return [
		button(`${tab}-hide-slide`, 'HideSlide', keyTip(letters.hide), { hideWhenDisabled: true }),
		button(`${tab}-show-slide`, 'ShowSlide', keyTip(letters.show), { hideWhenDisabled: true }),
	];
}

export function slideMaster(id: string, letters: string): WidgetJSON {
	return commandItems('presentation').big(id, 'SlideMasterPage', keyTip(letters), {
		text: _('Slide Master'),
	});
}
