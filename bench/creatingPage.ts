/** The page's side of the measurement of dragging out a shape. */

import type { AppState } from '../src/core/app';
import type { ClassicCreateContext } from '../src/selection/creating/ClassicCreateContext';
import { ratio } from './rounds';
import { nextFrame } from './scrollingPage';

/** Twips. */
const START = { x: 2000, y: 2000 };
const SHAPE = 'StarShapes.star5';

/**
 * Gives the ratio of two ways to draw the same kind of frame: the client's own, driven by made-up
 * mouse events, and a second canvas with plain calls. Both end by reading a pixel, so that the
 * drawing itself is timed.
 */
export async function measure(): Promise<number> {
	const { app, vexa } = window as unknown as {
		app: AppState;
		vexa: { Interaction: { modeOn(): (ClassicCreateContext & { ghost: unknown }) | undefined } };
	};
	const until = async (isSo: () => unknown) => {
		while (!isSo()) await nextFrame();
	};
	// The tool can only be chosen once the definitions of the shapes are there and know this one.
	await until(() => app.definitions?.objects?.ClassicCreateContext.canCreate(SHAPE));
	const { canvas, context } = app.sectionContainer;
	app.sectionContainer.redrawNow();
	// What lies below is a picture for both.
	const below = Object.assign(document.createElement('canvas'), {
		width: canvas.width,
		height: canvas.height,
	});
	// Taken right after a redraw and before the tool is chosen, so that the copy has the slide but
	// nothing of the dragging.
	below.getContext('2d')!.drawImage(canvas, 0, 0);

	app.map.sendVyxCommand(`.vyx:${SHAPE}`);
	const mode = vexa.Interaction.modeOn()!;
	// The ghost comes some time after the command, and the mouse may only go down once it is
	// there.
	await until(() => mode.ghost);
	const at = ({ x, y }: { x: number; y: number }) => ({ x, y }) as Parameters<typeof mode.mouseDown>[0];
	mode.mouseDown(at(START), 0);
	let frame = 0;
	// Goes from 2000 to 4940 twips in steps of 60 and starts again after 50 frames. Both sides
	// draw from the same counter, so each call has a new size and no frame can be left out as
	// unchanged.
	const sizeOfFrame = () => 2000 + (frame++ % 50) * 60;
	const drawWithClient = () => {
		const size = sizeOfFrame();
		mode.mouseAt(at({ x: START.x + size, y: START.y + size }), 0, true);
		app.sectionContainer.redrawNow();
		finish(context);
	};

	const bare = Object.assign(document.createElement('canvas'), {
		width: canvas.width,
		height: canvas.height,
	});
	const bareContext = bare.getContext('2d')!;
	const [pane] = app.activeDocument.activeLayout.getPanes();
	const scale = app.twipsToPixels;
	// Ten corners in a square of side 1, by turns 0.5 and 0.2 from its middle. Corner 0 is at
	// (0.5, 0), the tip at the top; corner 1, 36 degrees on, is at about (0.62, 0.34). The cosine
	// is subtracted because y grows downwards.
	const star = new Path2D(
		Array.from({ length: 10 }, (_, corner) => {
			const reach = corner % 2 ? 0.2 : 0.5;
			const angle = (corner * Math.PI) / 5;
			return `${corner ? 'L' : 'M'}${0.5 + reach * Math.sin(angle)} ${0.5 - reach * Math.cos(angle)}`;
		})
			.join('')
			.concat('Z'),
	);
	const drawBare = () => {
		const size = sizeOfFrame() * scale;
		const [left, top] = [pane.origin[0] + START.x * scale, pane.origin[1] + START.y * scale];
		bareContext.clearRect(0, 0, bare.width, bare.height);
		bareContext.drawImage(below, 0, 0);
		// Guide lines across the whole canvas, along the lower and right edges of the shape. The
		// white one of 3 pixels comes first, so that it still shows on both sides of the blue one.
		for (const [color, width] of [
			['#ffffff', 3],
			['#2a74d6', 1],
		] as const) {
			Object.assign(bareContext, { strokeStyle: color, lineWidth: width });
			bareContext.stroke(new Path2D(`M0 ${top + size}H${bare.width}M${left + size} 0V${bare.height}`));
		}
		bareContext.save();
		bareContext.globalAlpha = 0.5;
		bareContext.transform(size, 0, 0, size, left, top);
		// The transform enlarges the line too, so its width is divided by the size beforehand: at
		// a size of 200, 0.005 becomes 1 pixel.
		Object.assign(bareContext, { fillStyle: '#729fcf', strokeStyle: '#3465a4', lineWidth: 1 / size });
		bareContext.fill(star);
		bareContext.stroke(star);
		// Without this, the next frame would clear and copy under the transform and the half
		// opacity of this one.
		bareContext.restore();
		Object.assign(bareContext, { fillStyle: '#23272e', font: '12px sans-serif' });
		bareContext.fillRect(left + size + 14, top + size + 14, 80, 22);
		bareContext.fillStyle = '#ffffff';
		bareContext.fillText('2.78" × 1.74"', left + size + 19, top + size + 29);
		finish(bareContext);
	};
	return ratio(drawWithClient, drawBare);
}

/** Drawing is only noted down until somebody wants to see it. */
function finish(context: CanvasRenderingContext2D): void {
	context.getImageData(0, 0, 1, 1);
}
