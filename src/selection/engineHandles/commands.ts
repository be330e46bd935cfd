/** What the server hears of handles and of moved objects, where it draws the page. Places are twips as the tiles show them. */

import { app } from '../../core/app';
import type { Range2D } from '../../geometry/Range2D';
import type { XY } from '../../geometry/XY';
import { inPlaceObjectArea } from '../../protocol/objects/selection';
import { selection } from '../selection';
import type { HandleInfo } from './handleSet';

const long = (value: number) => ({ type: 'long', value: Math.round(value) });

/** The selection lies there now. */
export function sendTransformCommand(frame: Range2D): void {
	if (selection.inPlaceActive) {
		sendInPlaceArea(frame);
		return;
	}
	const { x, y } = asReported(frame);
	app.map.sendVyxCommand('.vyx:TransformDialog', { TransformPosX: long(x), TransformPosY: long(y) });
}

/** Sheets are reported as they are printed; one that runs from right to left has its objects left of 0. */
function asReported({ minX: x, minY: y, width }: Range2D): XY {
	const layer = app.map._docLayer;
	const [offsetX, offsetY] = selection.tileTwipsOffset;
	const place =
		layer.isTavlo() && !selection.inPlaceArea
			? (layer.sheetGeometry?.getPrintTwipsPointFromTile({ x, y }) ?? { x, y })
			: { x: x - offsetX, y: y - offsetY };
	return layer.isTavloRTL() ? { x: -place.x - width, y: place.y } : place;
}

/** In hundredths of a degree, against the clock. */
export function sendAngle(angle: number): void {
	app.map.sendVyxCommand('.vyx:TransformDialog', { TransformAngle: long(angle) });
}

/** The object that is open in its place has another frame. */
export function sendInPlaceArea({ minX, minY, width, height }: Range2D): void {
	const [offsetX, offsetY] = selection.inPlaceTileOffset;
	const [x, y] = [minX - offsetX, minY - offsetY].map(Math.round);
	const area = { x, y, width: Math.round(width), height: Math.round(height) };
	app.socket.sendMessage(inPlaceObjectArea.write(area));
}

/** How the server knows a handle. */
export function handleParameters({ name, index, id }: HandleInfo): object {
	if (name) return { HandleName: { type: 'string', value: name } };
	return { HandleNum: long(Number(index ?? id)) };
}

/** The handle was taken there, or would be. */
export function sendHandle(handle: HandleInfo, { x, y }: XY, isPreview = false): void {
	app.map.sendVyxCommand('.vyx:MoveShapeHandle', {
		...handleParameters(handle),
		NewPosX: long(x),
		NewPosY: long(y),
		...(isPreview && { Preview: { type: 'boolean', value: true } }),
	});
}
