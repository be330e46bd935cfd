/** A whole show as one file, which plays in any browser: an SVG with a picture and the links of each slide that isn't hidden. */

import { readFile } from 'node:fs/promises';
import { setImmediate } from 'node:timers/promises';
import { sanitizeUrl } from '@braintree/sanitize-url';
import { createCanvas, SvgExportFlag } from '@napi-rs/canvas';
import { escapeMarkup } from '../../markup';
import { interactionsOf } from '../effects/tree';
import type { Slide } from '../Slide';
import type { SlidesDocument } from '../SlidesDocument';
import type { PageSize } from '../size';

/** Pixels of the drawing, which has any size on the screen. */
const WIDTH = 1600;

export async function writeShow({ name, slides, slideSize }: SlidesDocument): Promise<string> {
	const height = heightOf(slideSize.value);
	const pictures: string[] = [];
	for (const [number, slide] of slides.entries()) {
		if (slide.isHidden) continue;
		pictures.push(drawSlide(slide, number, slides));
		// Others go on typing meanwhile.
		await setImmediate();
	}
	const playback = await readFile(new URL('playback.js', import.meta.url), 'utf8');
	return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${WIDTH} ${height}" width="100%" height="100%" style="background: #000; cursor: default">
<title>${escapeMarkup(name)}</title>
<g aria-live="polite">
${pictures.join('\n')}
<text data-number="Infinity" display="none" x="50%" y="50%" text-anchor="middle" fill="#fff" font-family="sans-serif" font-size="32">End of the show. Press Escape to go back.</text>
</g>
<script><![CDATA[${playback}]]></script>
</svg>
`;
}

const heightOf = (size: PageSize) => (WIDTH * size.height) / size.width;

/** As a picture in itself, a slide shares no ids with others, and nothing in it can run. What has a link lies over it. */
function drawSlide(slide: Slide, number: number, slides: readonly Slide[]): string {
	const height = heightOf(slide);
	const canvas = createCanvas(WIDTH, height, SvgExportFlag.ConvertTextToPaths);
	slide.paint(canvas.getContext('2d'), WIDTH / slide.width);
	const label = slide.text.paragraphs.map(({ text }) => text).join('\n');
	const address = `data:image/svg+xml;base64,${canvas.getContent().toString('base64')}`;
	return `<g data-number="${number}" display="none" role="group" aria-label="${escapeMarkup(label)}">
<image width="${WIDTH}" height="${height}" href="${address}"/>
<g>${linksOn(slide, slides).join('')}</g>
</g>`;
}

/** The editor may lead them another way, and then puts copies in the place of what is around them. */
function linksOn(slide: Slide, slides: readonly Slide[]): string[] {
	const scale = WIDTH / slide.width;
	return interactionsOf(slide).flatMap(({ link, ...box }) => {
		if (!link) return [];
		const [x, y, width, height] = [box.x, box.y, box.width, box.height].map((length) => length * scale);
		const area = `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="transparent"/>`;
		if (link.startsWith('#')) {
			const to = slides.findIndex(({ id }) => id === link.slice(1));
			const name = escapeMarkup(slides[to]?.text.paragraphs[0].text ?? '');
			return to < 0 ? [] : `<g data-to="${to}" role="link" tabindex="0" aria-label="${name}">${area}</g>`;
		}
		// Documents come from anywhere, and so do their links.
		const address = sanitizeUrl(link);
		const href = escapeMarkup(address);
		const isUsable = /^(https?|mailto):/i.test(address);
		return isUsable
			? `<a href="${href}" target="_blank" rel="noopener" aria-label="${href}">${area}</a>`
			: [];
	});
}
