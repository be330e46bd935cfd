/** The sign of the document's type, at the start of the row above the document. */

import { QFUtil } from '../../app/QFUtil';
import { Tooltip } from '../tooltips/Tooltip';
import type { Menubar } from './Menubar';

/**
 * Puts a clickable logo in front of the main navigation row, replacing the one from an earlier
 * call. Its picture comes from window.logoURL or, when that is empty, from a class for the
 * document's type; 'none' leaves the row without a logo. A click opens templates where the
 * backstage feature is detected, and otherwise posts UI_CreateFile to the host.
 */
export const documentLogo = {
	_createFileIcon(this: Menubar): void {
		document.getElementById('document-header')?.remove();
		const row = document.querySelector('.main-nav');
		const { logoURL } = window;
		if (!row || logoURL === 'none') return;
		const header = document.createElement('div');
		header.id = 'document-header';
		const logo = document.createElement('a');
		logo.className = 'document-logo';
		logo.dataset.id = 'document-logo';
		logo.dataset.type = 'action';
		logo.role = 'img';
		logo.target = '_blank';
		// JSON.stringify puts the address in quotes, so a bracket or space in it can't end url()
		// early.
		if (logoURL) logo.style.backgroundImage = `url(${JSON.stringify(logoURL)})`;
		else {
			const [name, tooltip] = QFUtil.getDocumentLogoClass(this._map!.getDocType()!);
			if (name) logo.classList.add(name);
			if (tooltip) logo.dataset.vexatip = tooltip;
		}
		QFUtil.syncDocumentLogoAriaLabel(logo);
		Tooltip.attachEventListener(logo, this._map!);
		if (window.detect(window.features.backstage)) QFUtil.openTemplatesFromDocumentLogo(logo, this._map!);
		else logo.addEventListener('click', () => this._createDocument());
		header.append(logo);
		row.prepend(header);
	},

	/** The host is to make another document of this type. */
	_createDocument(this: Menubar): void {
		const map = this._map!;
		map.fire('postMessage', { msgId: 'UI_CreateFile', args: { DocumentType: map.getDocType() } });
	},
};
