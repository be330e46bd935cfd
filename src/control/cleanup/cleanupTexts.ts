/** What the cleanup panel says of each finding. */

import { formatByteSize } from '../../app/interface/formatByteSize';
import { _, _n } from '../../core/translate';
import type { CleanupCategory, CleanupOptions, CleanupRow } from '../../protocol/slides/cleanup';

/**
 * One heading in the findings, with the checks drawn below it in this order.
 */
interface CleanupTool {
	id: string;
	title: string;
	checks: { category: CleanupCategory; name: string }[];
}

/**
 * A function, so the titles are translated at each drawing and not once when the module loads.
 */
export const cleanupTools = (): CleanupTool[] => [
	{
		id: 'images',
		title: _('Images'),
		checks: [
			{ category: 'image', name: _('High-resolution images') },
			{ category: 'croppedImage', name: _('Cropped images') },
		],
	},
	{
		id: 'slides',
		title: _('Slides'),
		checks: [
			{ category: 'hiddenSlide', name: _('Hidden slides') },
			{ category: 'unusedMaster', name: _('Unused master slides') },
		],
	},
	{
		id: 'sharing',
		title: _('For sharing'),
		checks: [
			{ category: 'notes', name: _('Speaker notes') },
			{ category: 'embeddedObject', name: _('Embedded objects') },
		],
	},
];

/**
 * Puts the first value in place of %1, the second in place of %2 and so on, each once. The
 * replacement is a function, so dollar signs in names stay as they are.
 */
const fill = (text: string, ...values: (string | number)[]) =>
	values.reduce<string>((filled, value, i) => filled.replace(`%${i + 1}`, () => String(value)), text);

export function statusText(status: string): string {
	switch (status) {
		case 'scanning':
			return _('Scanning...');
		case 'measuring':
			return _('Measuring images...');
		case 'preparing':
			return _('Preparing cleanup...');
		case 'cleaning':
			return _('Cleaning up...');
		// An idle panel has an empty status and so shows no text.
		default:
			return '';
	}
}

export function rowText({ category, slide, imageNumber, name = '', canFix }: CleanupRow): string {
	// Slides count from 0 and people count from 1, so slide 0 reads as Slide 1. A negative slide
	// means that the image is on a master slide.
	const number = slide + 1;
	switch (category) {
		case 'image':
		case 'croppedImage':
			// Without an image number above 0, only the slide is named.
			if (imageNumber <= 0) return slide < 0 ? _('Master slide') : fill(_('Slide %1'), number);
			if (slide < 0) return fill(_('Master slide, image %1'), imageNumber);
			return fill(_('Slide %1, image %2'), number, imageNumber);
		case 'hiddenSlide':
			return fill(_('Slide %1 is hidden and can be removed'), number);
		case 'unusedMaster':
			return fill(_("Master slide '%1' is not used by any slide"), name);
		case 'notes':
			return fill(_('Slide %1 has speaker notes'), number);
		case 'embeddedObject':
			return fill(
				canFix ? _('Slide %1: embedded object') : _('Slide %1: embedded object, no image to replace it with'),
				number,
			);
	}
}

/**
 * A size of 0 is left out, so an image at 300 DPI then reads just '300 DPI'. Categories other than
 * images give an empty text, for which the view draws no line.
 */
export function rowDetail({ category, currentBytes, dpi = 0, hiddenPercent = 0 }: CleanupRow): string {
	const size = formatByteSize(currentBytes);
	if (category === 'image') {
		return currentBytes ? fill(_('%1 at %2 DPI'), size, dpi) : fill(_('%1 DPI'), dpi);
	}
	if (category !== 'croppedImage') return '';
	return currentBytes
		? fill(_('%1, %2% cropped away'), size, hiddenPercent)
		: fill(_('%1% cropped away'), hiddenPercent);
}

export const savingText = (saving: number): string => fill(_('saves %1'), formatByteSize(saving));

/**
 * Resolution 150 and quality 80 give '150 DPI, JPEG quality 80', followed by ', for sharing' if
 * that is chosen. At resolution 0 the quality is not mentioned.
 */
export function optionsSummary({ resolution, quality, forPublication }: CleanupOptions): string {
	const pictures = resolution
		? fill(_('%1 DPI, JPEG quality %2'), resolution, quality)
		: _('images left alone');
	return forPublication ? fill(_('%1, for sharing'), pictures) : pictures;
}

export function resolutionText(resolution: number): string {
	return resolution ? fill(_('%1 DPI'), resolution) : _('Leave images alone');
}

/**
 * The names match members of CleanupSidebar, so the view passes the panel itself.
 */
interface Totals {
	savedBytes: number;
	estimatedBytes: number;
	documentBytes: number;
	fixableCount: number;
}

/**
 * Bytes already saved go before the estimate, and the estimate before the bare count of fixable
 * findings.
 */
export function totalText({ savedBytes, estimatedBytes, documentBytes, fixableCount }: Totals): string {
	if (savedBytes > 0) return fill(_('Saved %1'), formatByteSize(savedBytes));
	if (estimatedBytes > 0) {
		const size = formatByteSize(estimatedBytes);
		// An estimate of 300 in 2000 bytes gives 15. If the document size is unknown or the share
		// rounds to 0, the percentage is left out.
		const percent = documentBytes > 0 ? Math.round((estimatedBytes * 100) / documentBytes) : 0;
		return percent > 0
			? fill(_('%1 (%2%) can be cleaned up'), size, percent)
			: fill(_('%1 can be cleaned up'), size);
	}
	if (!fixableCount) return '';
	// The count is passed twice, once to choose between singular and plural and once to fill in
	// the number.
	return fill(_n('%1 thing to clean up', '%1 things to clean up', fixableCount), fixableCount);
}
