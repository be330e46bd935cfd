/** Fields that the readers of a document fill in. */

import { _ } from '../../../core/translate';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';
import { commandItems, separator, stayingTip } from '../ribbonItems';
import { keyTip } from '../ribbonTab';

/**
 * Offers five kinds of content controls to insert, and last the properties of a control. Each
 * inserting button has its own separator after it and a short text given here. The list depends on
 * nothing outside.
 */
export function formTab(): WidgetJSON[] {
	const { big } = commandItems('text');
	// The letters run from A to F in the order of the buttons, so one put in between needs a
	// letter outside that run or moves the later ones.
	return [
		big('form-insert-content-control', 'InsertContentControl', keyTip('A'), { text: _('Rich Text') }),
		separator('form-insertcontentcontrol'),
		big('form-insert-checkbox-control', 'InsertCheckboxContentControl', keyTip('B'), { text: _('Checkbox') }),
		separator('form-insertcheckboxcontrol'),
		big('form-insert-dropdown-control', 'InsertDropdownContentControl', keyTip('C'), { text: _('Dropdown') }),
		separator('form-insertdropdowncontrol'),
		big('form-insert-picture-control', 'InsertPictureContentControl', keyTip('D'), { text: _('Picture') }),
		separator('form-insertpicturecontrol'),
		big('form-insert-date-content-control', 'InsertDateContentControl', keyTip('E'), { text: _('Date') }),
		separator('form-insertdatecontentcontrol'),
		big('form-content-control-properties', 'ContentControlProperties', stayingTip('F'), {
			text: _('Properties'),
		}),
	];
}
