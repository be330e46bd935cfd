/** The server's picture of the selected objects, shown where they are dragged to. Lengths are twips as the tiles show them. */

import { QFUtil } from '../../app/QFUtil';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import { Range2D } from '../../geometry/Range2D';

const TWIPS_PER_HUNDREDTH_OF_A_MILLIMETRE = 1440 / 2540;

export class DragPicture {
	private image?: HTMLImageElement;
	/** The part of the page that it shows. */
	private box?: Range2D;
	/** What has become of the objects since. */
	private change = Matrix2D.IDENTITY;
	private latest?: HTMLImageElement;

	/** `frame` is that of the selection, and `offset` how far tiles show it from where it is on paper. */
	async setSVG(markup: string, frame: Range2D, [offsetX, offsetY]: readonly [number, number]): Promise<void> {
		const page = new DOMParser().parseFromString(QFUtil.sanitize(markup, 'svg'), 'text/html');
		const svg = page.querySelector('svg');
		if (!svg) return;
		const [x, y, width, height] = (svg.getAttribute('viewBox') ?? '').split(/[ ,]+/).map(Number);
		// The picture of an image is that of its frame.
		const isPlaced =
			width > 0 && height > 0 && !svg.querySelector('.Graphic') && !app.map._docLayer.isTavloRTL();
		const unit = TWIPS_PER_HUNDREDTH_OF_A_MILLIMETRE;
		const [left, top] = [x * unit + offsetX, y * unit + offsetY];
		const box = isPlaced ? new Range2D(left, top, left + width * unit, top + height * unit) : frame;
		svg.setAttribute('preserveAspectRatio', 'none');
		// Some browsers draw no picture that hasn't a size of its own.
		svg.setAttribute('width', String(Math.max(1, Math.round(box.width * app.twipsToPixels))));
		svg.setAttribute('height', String(Math.max(1, Math.round(box.height * app.twipsToPixels))));
		const image = new Image();
		this.latest = image;
		const address = URL.createObjectURL(
			new Blob([new XMLSerializer().serializeToString(svg)], { type: 'image/svg+xml' }),
		);
		image.src = address;
		try {
			await image.decode();
			if (this.latest !== image) return;
			this.image = image;
			this.box = box;
			this.change = Matrix2D.IDENTITY;
		} catch {
			app.console.warn('The picture of the selected objects can not be read');
		} finally {
			URL.revokeObjectURL(address);
		}
	}

	/** The objects have gone through a change, and no other picture has come yet. */
	goThrough(change: Matrix2D): void {
		this.change = this.change.then(change);
	}

	draw(context: CanvasRenderingContext2D, change: Matrix2D): void {
		const { image, box } = this;
		if (!image || !box) return;
		context.save();
		context.globalAlpha = 0.5;
		this.change.then(change).applyTo(context);
		context.drawImage(image, box.minX, box.minY, box.width, box.height);
		context.restore();
	}
}
