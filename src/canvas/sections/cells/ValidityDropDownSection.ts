/** The arrow beside a cell that offers a list of its valid values. */

import { app } from '../../../core/app';
import { themeColor } from '../../../dom/themeColor';
import type { SimplePoint } from '../../../geometry/SimplePoint';
import { VYXKey } from '../../../protocol/keys';
import { VYXModifier } from '../../../protocol/modifiers';
import { CanvasSectionObject } from '../../CanvasSectionObject';
import { CSections } from '../../CSections';

/**
 * Draws a square button with a triangle at a place given once, in the constructor, and turns a
 * click on it into a key press for the document. It holds no list and no values itself.
 */
export class ValidityDropDownSection extends CanvasSectionObject {
	/** CSS pixels along each side. */
	static readonly dropDownArrowSize = 16;

	override documentObject = true;

	constructor(private readonly topLeft: SimplePoint) {
		super(CSections.TavloValidityDropDown.name, CSections.TavloValidityDropDown);
	}

	override onInitialize(): void {
		// Whole pixels: at a scale of 1.1, 17.6 becomes 18.
		const side = Math.round(ValidityDropDownSection.dropDownArrowSize * app.dpiScale);
		this.size = [side, side];
		this.setPosition(this.topLeft.pX, this.topLeft.pY);
	}

	override onMouseEnter(): void {
		const style = this.containerObject?.getCanvasStyle();
		if (style) style.cursor = 'pointer';
	}

	/** As Alt and the Down key do. */
	override onClick(): void {
		// The modifier is a bit in the same number as the key.
		const key = VYXKey.DOWN | VYXModifier.ALT;
		app.map.focus();
		// Press, then release, so that the key doesn't stay down.
		app.map._docLayer.postKeyboardEvent('input', 0, key);
		app.map._docLayer.postKeyboardEvent('up', 0, key);
	}

	override onDraw(): void {
		const { context, size } = this;
		const line = this.getLineWidth();
		context.fillStyle = themeColor('--color-background');
		context.fillRect(0, 0, size[0], size[1]);
		context.strokeStyle = themeColor('--color-border-darker');
		context.lineWidth = line;
		// A stroke lies half on each side of its path. Moved in by half a line, it stays within
		// the square.
		context.strokeRect(line / 2, line / 2, size[0] - line, size[1] - line);
		// With a side of 20, the triangle runs from (6, 8) and (14, 8) down to (10, 12).
		const [middle, arm] = [size[0] / 2, size[0] / 5];
		context.fillStyle = themeColor('--color-text');
		context.beginPath();
		context.moveTo(middle - arm, middle - arm / 2);
		context.lineTo(middle + arm, middle - arm / 2);
		context.lineTo(middle, middle + arm / 2);
		context.fill();
	}
}
