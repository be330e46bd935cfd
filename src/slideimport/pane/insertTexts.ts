/** What the import pane says about the way in which the picked slides come. */

import { _, _n } from '../../core/translate';
import { fill } from './fill';
import type { SlideImportPane } from './SlideImportPane';

export const insertTexts = {
	/** Slides that come now follow their source. */
	linksSlides(this: SlideImportPane): boolean {
		return this.session.linkToSource && this.session.canLink;
	},

	optionsSummary(this: SlideImportPane): string {
		const { keepDesign, linkByPosition } = this.session;
		const link = !this.linksSlides()
			? _('Not linked')
			: linkByPosition
				? _('Linked, follows the slide number')
				: _('Linked, follows the slide');
		return [keepDesign && _('Original design'), link].filter(Boolean).join(' · ');
	},

	/** Names the source when there are picks in others, too. */
	insertButtonLabel(this: SlideImportPane): string {
		const { selection, insertAsSection } = this.session;
		const { size } = selection;
		const section = this.pickedSection();
		if (!size) return _('Insert slides');
		if (section && insertAsSection) return fill(_('Insert section "{0}"'), section.name);
		const hasOthers = [...this.picks].some(([key, picks]) => key !== this.activeKey && picks.size > 0);
		const source = this.activeSource();
		if (hasOthers && source) return fill(_('Insert {0} from {1}'), size, source.name);
		return _n('Insert %n slide', 'Insert %n slides', size);
	},

	insertLandsText(this: SlideImportPane): string {
		const after = this.session.insertAfter();
		return after ? fill(_('Inserts after slide {0}'), after) : _('Inserts at the end');
	},
};
