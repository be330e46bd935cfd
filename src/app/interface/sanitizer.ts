/** What is left of outside markup when scripts and the like are gone. `markup.ts` loads it by need. */

import DOMPurify from 'dompurify';

/** What the engine says about a slide in its SVG files. */
const slideAttributes = [
	'background-visibility',
	'date-time-field',
	'date-time-format',
	'date-time-visibility',
	'display-name',
	'footer-field',
	'footer-visibility',
	'has-custom-background',
	'has-transition',
	'header-field',
	'id-list',
	'master',
	'master-objects-visibility',
	'name',
	'number-of-slides',
	'numbering-type',
	'page-number-visibility',
	'page-numbering-type',
	'slide',
	'slide-duration',
	'start-slide-number',
	'text-adjust',
	'use-positioned-chars',
].map((name) => `tzk:${name}`);

/** What people write to others may neither style the page, which would read it, nor load or send anything. */
const forOthers = {
	FORBID_TAGS: ['style', 'form'],
	FORBID_ATTR: ['style', 'src', 'srcset', 'poster', 'background'],
};

export function purify(html: string, profile: string): string {
	if (!DOMPurify.isSupported) return '';
	if (profile !== 'svg') return DOMPurify.sanitize(html, { USE_PROFILES: { [profile]: true }, ...forOthers });
	return DOMPurify.sanitize(html, {
		USE_PROFILES: { svg: true, svgFilters: true, html: true },
		ADD_TAGS: ['foreignObject'],
		ADD_ATTR: slideAttributes,
		HTML_INTEGRATION_POINTS: { foreignobject: true },
	});
}
