/** The sign of the document's type, at the start of the row above the document. */

import { QFUtil } from '../../app/QFUtil';
import type { DocumentView } from '../../map/DocumentView';
import { Tooltip } from '../tooltips/Tooltip';
import './documentLogo.css';

export function showDocumentLogo(map: DocumentView): void {
	const row = document.querySelector('.main-nav');
	const { logoURL } = window;
	if (!row || logoURL === 'none') return;
	const header = document.createElement('div');
	header.id = 'document-header';
	const logo = document.createElement('a');
	logo.className = 'document-logo';
	logo.role = 'img';
	if (logoURL) logo.style.backgroundImage = `url(${JSON.stringify(logoURL)})`;
	else {
		const [name, tooltip] = QFUtil.getDocumentLogoClass(map.getDocType()!);
		if (name) logo.classList.add(name);
		if (tooltip) logo.dataset.vexatip = tooltip;
	}
	QFUtil.syncDocumentLogoAriaLabel(logo);
	Tooltip.attachEventListener(logo, map);
	if (window.detect(window.features.backstage)) QFUtil.openTemplatesFromDocumentLogo(logo, map);
	else logo.addEventListener('click', () => askForDocument(map));
	header.append(logo);
	row.prepend(header);
}

/** The host is to make another document of this type. */
function askForDocument(map: DocumentView): void {
	map.fire('postMessage', { msgId: 'UI_CreateFile', args: { DocumentType: map.getDocType() } });
}
