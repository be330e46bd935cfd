/** Small functions that many rooms share, also known to host pages and extensions as `app.QFUtil`. */

import { overlap, type ReadonlyQuad } from '../geometry/SimpleRectangle';

export const QFUtil = {
	/** The address of one of the client's served files, such as "images/lc_bold.svg". */
	getURL(path: string): string {
		if (!path) return '';
		const relative = path.replace(/^\//, '');
		// The client's files lie beside the page when there is no server.
		if (window.host === '' && window.serviceRoot === '') return relative;
		return window.makeHttpUrl(`/browser/${window.versionPath}/${relative}`);
	},

	/** Whether two rectangles of x, y, width and height share more than an edge. */
	_doRectanglesIntersect(a: ReadonlyQuad, b: ReadonlyQuad): boolean {
		return overlap(a[0], a[2], b[0], b[2]) && overlap(a[1], a[3], b[1], b[3]);
	},

	/** 0x007f76 gives "#007f76". */
	rgbToHex(color: number): string {
		return `#${color.toString(16).padStart(6, '0')}`;
	},

	/** Draws a turning arc until the caller clears the interval that it gets; `speed` is degrees per tick. */
	startSpinner(canvas: HTMLCanvasElement, speed: number): number {
		canvas.width = canvas.height = 50;
		const context = canvas.getContext('2d');
		if (!context) return 0;
		context.lineWidth = 8;
		context.strokeStyle = 'grey';
		return window.setInterval(() => {
			context.clearRect(0, 0, 50, 50);
			context.translate(25, 25);
			context.rotate((speed * Math.PI) / 180);
			context.translate(-25, -25);
			context.beginPath();
			context.arc(25, 25, 21, 0, 1.3 * Math.PI);
			context.stroke();
		}, 30);
	},
};
