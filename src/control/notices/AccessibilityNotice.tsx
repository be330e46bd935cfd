/**
 * Tells people with a phone that its bars leave something to be desired for who can't see them, and where the
 * deployment says more. Loaded when there is such a statement.
 */

import { sanitizeUrl } from '@braintree/sanitize-url';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { h } from '../../dom/markup';
import './accessibilityNotice.css';

/** Screen readers first finish with the page, in ms. */
const ANNOUNCED_AFTER = 3000;

let notice: HTMLElement | undefined;

export const AccessibilityNotice = {
	show(statementUrl: string): void {
		if (notice) return;
		const message = _('This mobile view is not fully accessible.');
		const announcement = <div class="accessibility-notice-announcement visuallyhidden" role="alert" />;
		notice = (
			<aside class="accessibility-notice" aria-label={_('Accessibility')}>
				<p class="accessibility-notice-message">{message}</p>
				{announcement}
				<a
					class="accessibility-notice-link"
					href={sanitizeUrl(statementUrl)}
					target="_blank"
					rel="noopener noreferrer"
				>
					{_('Accessibility statement')}
				</a>
				<button type="button" class="accessibility-notice-dismiss" onClick={AccessibilityNotice.hide}>
					{_('Dismiss')}
				</button>
			</aside>
		);
		document.body.append(notice);
		const announce = () => {
			announcement.textContent = message;
		};
		app.timerRegistry.setTimeout('accessibility notice', announce, ANNOUNCED_AFTER);
	},

	hide(): void {
		const hadFocus = notice?.contains(document.activeElement);
		notice?.remove();
		notice = undefined;
		if (hadFocus) app.map.focus();
	},
};
