/** Buttons, fields and lists of forms on a page. */

import type { FormControl } from '../../protocol/vectors/formControls';
import type { Context } from '../canvases';
import { isDark, parse } from '../colors/VectorColors';
import { kind } from '../kind';
import type { VectorPrimitiveRenderer } from '../VectorPrimitiveRenderer';

export interface FormControlDrawer {
	/** The first time its picture is begun, and nothing shows. */
	render(context: Context, control: FormControl): void;
	hasPicture(control: FormControl): boolean;
}

/**
 * Whoever draws form controls puts its maker here; until then nobody does, and while it gives nothing. Each renderer has
 * a drawer of its own, as their pictures come later.
 */
export const formControlDrawers: { make?: (onPictureReady: () => void) => FormControlDrawer | undefined } =
	{};

export const formControls = {
	_renderFormControl(this: VectorPrimitiveRenderer, context: Context, control: FormControl): void {
		this._formControls ??= formControlDrawers.make?.(this._onPictureReady);
		this._formControls?.render(context, control);
	},
};

const STRETCHED = 2;
const OWN_SIZE = 0;

/** How the picture of an image control or button is fitted to it. */
export function imageScaleMode({ kind, scaleMode }: FormControl): number {
	return scaleMode ?? (kind === 'imageControl' ? STRETCHED : OWN_SIZE);
}

/** A control with a ground of its own has text that can be read there, whatever the theme. */
export function textColorOf({ textColor, background }: FormControl): string | undefined {
	if (textColor || !parse(background)) return textColor;
	return isDark(background) ? '#FFFFFF' : '#000000';
}

export const formControlKinds = [
	kind<FormControl>('formControl', {
		draw: (renderer, context, control) => renderer._renderFormControl(context, control),
	}),
];
