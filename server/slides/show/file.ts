/** A whole show as one file, which plays in any browser: an SVG with a picture for each slide that isn't hidden. */

import { readFile } from 'node:fs/promises';
import { setImmediate } from 'node:timers/promises';
import { createCanvas, SvgExportFlag } from '@napi-rs/canvas';
import { escapeMarkup } from '../../markup';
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
		pictures.push(pictureOf(slide, number));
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

/** As a picture in itself, a slide shares no ids with others, and nothing in it can run. */
function pictureOf(slide: Slide, number: number): string {
	const height = heightOf(slide);
	const canvas = createCanvas(WIDTH, height, SvgExportFlag.ConvertTextToPaths);
	slide.paint(canvas.getContext('2d'), WIDTH / slide.width);
	const label = slide.text.paragraphs.map(({ text }) => text).join('\n');
	const address = `data:image/svg+xml;base64,${canvas.getContent().toString('base64')}`;
	return `<image data-number="${number}" display="none" width="${WIDTH}" height="${height}" role="img" aria-label="${escapeMarkup(label)}" href="${address}"/>`;
}
