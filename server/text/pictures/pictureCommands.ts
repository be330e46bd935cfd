/** What clients send for the picture that is selected in a text: its handles, where it was carried, and its dialog. */

import { scaledByHandle } from '../../../src/geometry/handles/scaling';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import { renderShapeSelection } from '../../../src/protocol/objects/selection';
import { PictureSizeDialog } from '../../dialogs/PictureSizeDialog';
import { argumentIn } from '../../messages/arguments';
import { on } from '../../messages/handler';
import { scalingHandles } from '../../objects/scalingHandles';
import type { TextView } from '../TextView';
import { movePicture, sizePicture } from './placingPictures';

const places = [...scalingHandles.values()];

/** A handle was taken somewhere: what faces it stays. */
function sizeByHandle({ pictures }: TextView, args: unknown): boolean {
	const { picture } = pictures ?? {};
	const [handle, x, y] = ['HandleNum', 'NewPosX', 'NewPosY'].map((name) => Number(argumentIn(args, name)));
	const place = places[handle];
	if (!pictures || !picture || !place || !Number.isFinite(x) || !Number.isFinite(y)) return false;
	// Only of several objects clients ask what becomes of them.
	if (argumentIn(args, 'Preview')) return true;
	const { x: left, y: top, width, height } = picture;
	const square = new Matrix2D(width, 0, 0, height, left, top);
	const change = scaledByHandle(square, { x: place[0], y: place[1] }, { x, y });
	const sized = change ? square.then(change) : square;
	return sizePicture(pictures, { width: sized.lengthOfXAxis(), height: sized.lengthOfYAxis() });
}

/** With a place or a size it needs no dialog. */
function transform({ pictures }: TextView, args?: unknown): boolean {
	const { picture } = pictures ?? {};
	if (!pictures || !picture) return false;
	const given = (name: string) => {
		const value = Number(argumentIn(args, `Transform${name}`) ?? Number.NaN);
		return Number.isFinite(value) ? value : undefined;
	};
	const [x, y, width, height] = ['PosX', 'PosY', 'Width', 'Height'].map(given);
	if ([x, y, width, height].every((value) => value === undefined))
		new PictureSizeDialog(pictures.view).open();
	if (width !== undefined || height !== undefined)
		sizePicture(pictures, { width: width ?? picture.width, height: height ?? picture.height });
	if (x !== undefined || y !== undefined) movePicture(pictures, x ?? picture.x, y ?? picture.y);
	return true;
}

export const pictureCommands: [name: string, run: (view: TextView, args?: unknown) => boolean][] = [
	['.vyx:MoveShapeHandle', sizeByHandle],
	['.vyx:TransformDialog', transform],
	// The same, as there is nothing else to set.
	['.vyx:GraphicDialog', (view) => transform(view)],
];

export const pictureMessages = [
	on(renderShapeSelection, ({ pictures }: TextView) => pictures?.sendContent()),
];
