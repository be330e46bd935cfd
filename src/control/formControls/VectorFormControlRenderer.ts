/**
 * Form controls as pictures: where they are objects that people select, and where a page is only looked at. Each is built
 * as an element of the page, which the canvas gets inside an SVG picture.
 */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { FormControl } from '../../protocol/vectors/formControls';
import { type Context, keepState } from '../../vector/canvases';
import { type FormControlDrawer, imageScaleMode } from '../../vector/text/formControls';
import { makeElement, sizeOf, twipsPerPixel } from './elements';

/** What a picture takes over of the look that the page gives an element. */
const lookProperties = [
	...['display', 'flex-direction', 'align-items', 'justify-content', 'box-sizing', 'margin', 'padding'],
	...['border-top', 'border-right', 'border-bottom', 'border-left', 'border-radius'],
	...['background-color', 'background-image', 'background-repeat', 'background-position', 'background-size'],
	...['color', 'font-family', 'font-size', 'font-weight', 'font-style', 'line-height', 'text-align'],
	...['white-space', 'vertical-align', 'width', 'height', 'opacity', 'appearance', 'overflow'],
];

interface Picture {
	image: HTMLImageElement;
	/** For which it was made. */
	theme: string;
	/** Of the theme before, until this one is there. */
	before?: HTMLImageElement;
}

export class VectorFormControlRenderer implements FormControlDrawer {
	private readonly _pictures = new WeakMap<FormControl, Picture>();

	/** The callback has the page drawn again: pictures come later. */
	constructor(private readonly onPictureReady: () => void) {}

	hasPicture(control: FormControl): boolean {
		const { image } = this._pictures.get(control) ?? {};
		return image !== undefined && isLoaded(image);
	}

	/** The context's unit is a twip of the page. */
	render(context: Context, control: FormControl): void {
		const matrix = Matrix2D.fromArray(control.matrix);
		if (!matrix) return;
		const { image, before } = this._pictureOf(control);
		const shown = isLoaded(image) ? image : before;
		if (!shown) return;
		keepState(context, () => {
			context.transform(...matrix.toArray());
			context.drawImage(shown, 0, 0, 1, 1);
			drawImageOf(context, control, matrix);
		});
	}

	private _pictureOf(control: FormControl): Picture {
		const { theme: ofPage, bgTheme } = document.documentElement.dataset;
		const theme = `${ofPage} ${bgTheme}`;
		const known = this._pictures.get(control);
		if (known?.theme === theme) return known;
		const before = known && isLoaded(known.image) ? known.image : known?.before;
		const picture: Picture = { image: new Image(), theme, before };
		this._pictures.set(control, picture);
		this._paint(control, picture.image).catch((failure) =>
			app.console.error('A form control can not be drawn:', failure),
		);
		return picture;
	}

	private async _paint(control: FormControl, image: HTMLImageElement): Promise<void> {
		const size = sizeOf(control);
		if (!size) return;
		const { width, height } = size;
		const element = makeElement(control);
		// In the page, it takes its look from the style sheets.
		const holder = document.createElement('div');
		holder.className = 'vector-form-picture';
		holder.inert = true;
		Object.assign(holder.style, { width: `${width}px`, height: `${height}px` });
		holder.append(element);
		document.body.append(holder);
		// Of the boxes that the browser draws.
		const { colorScheme } = getComputedStyle(holder);
		let markup: string;
		try {
			await writeLookInto(element);
			markup = new XMLSerializer().serializeToString(element);
		} finally {
			holder.remove();
		}
		// XML has no place for most control characters.
		const content = markup.replace(/[^\P{Cc}\t\n\r]/gu, '');
		const svg =
			`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">` +
			'<foreignObject width="100%" height="100%">' +
			`<div xmlns="http://www.w3.org/1999/xhtml" style="width: 100%; height: 100%; color-scheme: ${colorScheme};">${content}</div>` +
			'</foreignObject></svg>';
		image.onload = () => this.onPictureReady();
		image.src = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
	}
}

const isLoaded = ({ complete, naturalWidth }: HTMLImageElement) => complete && naturalWidth > 0;

/** The picture that an image control or button shows, in the middle of it. */
function drawImageOf(context: Context, control: FormControl, matrix: Matrix2D): void {
	const { kind, checksum } = control;
	if ((kind !== 'imageControl' && kind !== 'imageButton') || checksum === undefined) return;
	const image = RenderManager.imageFor(checksum);
	const [across, down] = [matrix.lengthOfXAxis(), matrix.lengthOfYAxis()];
	if (!image || !isLoaded(image) || !across || !down) return;
	const { naturalWidth, naturalHeight } = image;
	let [width, height] = [1, 1];
	const scaleMode = imageScaleMode(control);
	if (scaleMode === 0 || scaleMode === 1) {
		const twips = scaleMode ? Math.min(across / naturalWidth, down / naturalHeight) : twipsPerPixel;
		[width, height] = [(naturalWidth * twips) / across, (naturalHeight * twips) / down];
	}
	context.beginPath();
	context.rect(0, 0, 1, 1);
	context.clip();
	context.drawImage(image, (1 - width) / 2, (1 - height) / 2, width, height);
}

async function writeLookInto(element: HTMLElement): Promise<void> {
	const elements = [element, ...element.querySelectorAll<HTMLElement>('*')];
	const looks = elements.map((each) => {
		const style = getComputedStyle(each);
		return lookProperties.map((name) => [name, style.getPropertyValue(name)] as const);
	});
	await Promise.all(
		elements.flatMap((each, i) =>
			looks[i].map(async ([name, value]) => {
				if (value) each.style.setProperty(name, await withPictureInside(value));
			}),
		),
	);
	element.style.margin = '0';
}

/** A picture can't fetch others: what its look refers to comes along. */
async function withPictureInside(value: string): Promise<string> {
	const [reference, address] = /url\("?(.*?)"?\)/.exec(value) ?? [];
	if (!reference || address.startsWith('data:')) return value;
	try {
		const answer = await fetch(address);
		if (!answer.ok) return value;
		const content = await readAddress(await answer.blob());
		return value.replace(reference, () => `url("${content}")`);
	} catch {
		return value;
	}
}

function readAddress(content: Blob): Promise<string> {
	return new Promise((resolve, reject) => {
		const reader = new FileReader();
		reader.onload = () => resolve(String(reader.result));
		reader.onerror = () => reject(reader.error);
		reader.readAsDataURL(content);
	});
}
