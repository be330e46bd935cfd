import { app } from '../../core/app';
import { themeColor } from '../../dom/themeColor';

/** CSS pixels. */
const TEXT = 12;
const ROOM = 5;
const FROM_POINTER = 14;

/**
 * Writes beside the pointer how large something is that is being drawn. The context's unit is a twip, and isn't any more
 * after this: it is the last that a frame draws there.
 */
export function drawReading(
	context: CanvasRenderingContext2D,
	at: { x: number; y: number },
	text: string,
): void {
	const scale = app.dpiScale * app.pixelsToTwips;
	context.translate(at.x, at.y);
	// A font in twips would be laid out in sizes that no screen shows.
	const isTurned = app.map._docLayer.isTavloRTL();
	context.scale(isTurned ? -scale : scale, scale);
	context.font = `${TEXT}px sans-serif`;
	const width = context.measureText(text).width + 2 * ROOM;
	const { x1, x2, y2 } = app.activeDocument.activeLayout.viewedRectangle;
	const fitsRight = (FROM_POINTER + width) * scale < (isTurned ? at.x - x1 : x2 - at.x);
	const fitsBelow = at.y + (FROM_POINTER + TEXT + 2 * ROOM) * scale < y2;
	const left = fitsRight ? FROM_POINTER : -FROM_POINTER - width;
	const top = fitsBelow ? FROM_POINTER : -FROM_POINTER - TEXT - 2 * ROOM;
	context.fillStyle = themeColor('--color-notice');
	context.fillRect(left, top, width, TEXT + 2 * ROOM);
	context.fillStyle = themeColor('--color-notice-text');
	context.textBaseline = 'middle';
	context.fillText(text, left + ROOM, top + ROOM + TEXT / 2);
}
