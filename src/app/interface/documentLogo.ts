/** The icon of the document's type at the start of the menubar. */

import { _ } from '../../core/translate';
import type { DocumentView } from '../../map/DocumentView';
import type { DocumentType } from '../../protocol/session';

const logos: Record<DocumentType, [className: string, tooltip: string]> = {
	text: ['pennar-icon-img', 'Pennar'],
	spreadsheet: ['tavlo-icon-img', 'Tavlo'],
	presentation: ['slidra-icon-img', 'Slidra'],
	drawing: ['sketo-icon-img', 'Sketo'],
};

export const documentLogo = {
	/** Its class and its tooltip. */
	getDocumentLogoClass(docType: DocumentType): [className: string, tooltip: string] | [] {
		return logos[docType] ?? [];
	},

	/** Keeps the logo's accessible label true: branding may change the logo after the page has loaded. */
	syncDocumentLogoAriaLabel(docLogo: HTMLElement): void {
		const update = () => {
			const tooltip = docLogo.getAttribute('data-vexatip');
			if (!tooltip) docLogo.ariaLabel = _('file type icon');
			else if (!docLogo.getAttribute('href')) docLogo.ariaLabel = tooltip;
			else docLogo.ariaLabel = _('{0} website, opens in new tab').replace('{0}', () => tooltip);
		};
		update();
		new MutationObserver(update).observe(docLogo, { attributeFilter: ['data-vexatip', 'href'] });
	},

	/** Makes the logo a button for the templates of the document's type. */
	openTemplatesFromDocumentLogo(docLogo: HTMLElement, map: DocumentView): void {
		docLogo.role = 'button';
		docLogo.tabIndex = 0;
		const openTemplates = () => map.backstageView?.show('new');
		docLogo.addEventListener('click', openTemplates);
		docLogo.addEventListener('keydown', (event) => {
			if (event.key !== 'Enter' && event.key !== ' ') return;
			event.preventDefault();
			openTemplates();
		});
	},
};
