/** Where the list of slides has its place: above the document on an upright phone, else beside it. */

import { DomUtil } from '../../../dom/DomUtil';
import type { SlidraTileLayer } from './SlidraTileLayer';

/**
 * Looked up anew at each call, so callers have to expect null.
 */
const wrapper = () => document.getElementById('presentation-controls-wrapper');
const content = () => document.getElementById('main-document-content');

export const slideChrome = {
	/** Runs before the document's own place is measured. */
	onResizeSlidra(this: SlidraTileLayer): void {
		DomUtil.updateElementsOrientation([
			'presentation-controls-wrapper',
			'document-container',
			'slide-sorter',
		]);
		// Small screens only get the controls moved; the height of the sorter is left alone there.
		if (window.mode.isSmallScreenDevice()) {
			const isUpright = DomUtil.isPortrait();
			if (isUpright) this._putPCWOutsideFlex();
			else this._putPCWInsideFlex();
			document.getElementById('mobile-edit-button')?.classList.toggle('portrait', isUpright);
			return;
		}
		const sorter = document.getElementById('slide-sorter');
		const options = document.getElementById('navigation-options-wrapper');
		const height = content()?.clientHeight;
		// The sorter gets what the options leave: 800 less 50 makes 750px. A content height of 0
		// keeps the old value.
		if (sorter && options && height) sorter.style.height = `${height - options.clientHeight}px`;
	},

	_isPCWInsideFlex(this: SlidraTileLayer): boolean {
		// Without the content element, or without the wrapper, the answer is false.
		return content()?.contains(wrapper()) ?? false;
	},

	_putPCWOutsideFlex(this: SlidraTileLayer): void {
		const controls = wrapper();
		// after() moves the element itself, so it then counts as outside and a repeated call
		// changes nothing.
		if (controls && this._isPCWInsideFlex()) content()?.after(controls);
	},

	_putPCWInsideFlex(this: SlidraTileLayer): void {
		const controls = wrapper();
		// Controls that have no parent are not put in, and without a sidebar they stay where they
		// are.
		if (controls?.parentNode && !this._isPCWInsideFlex())
			document.getElementById('navigation-sidebar')?.append(controls);
	},
};
