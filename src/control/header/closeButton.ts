/** The way out of the document, where the page that frames the editor offers one. */

import { Params } from '../../app/Params';
import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import { Tooltip } from '../tooltips/Tooltip';

export function showCloseButton(map: DocumentView): void {
	const button = document.getElementById('closebutton');
	// Without the parameter or the element nothing is touched, and the parent is not revealed.
	if (!Params.closeButtonEnabled || !button) return;
	button.parentElement!.hidden = false;
	// One text serves as spoken name and as tooltip. The icon has an empty alt and gives the
	// button no name.
	button.ariaLabel = button.dataset.vexatip = _('Close document');
	const icon = document.createElement('img');
	icon.alt = '';
	QFUtil.setImage(icon, 'lc_closedocument.svg', map);
	button.append(icon);
	Tooltip.attachEventListener(button, map);
	button.addEventListener('click', () => app.dispatcher.dispatch('closeapp'));
}
