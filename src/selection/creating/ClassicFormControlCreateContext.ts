/** New controls of forms. While one is dragged out, it shows as it will stand there, empty. */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import type { Range2D } from '../../geometry/Range2D';
import type { FormControl, FormControlKind } from '../../protocol/vectors/formControls';
import { ObjectKind } from '../../protocol/vectors/pages';
import type { MatrixValues } from '../../protocol/vectors/primitives';
import { type FormControlDrawer, formControlDrawers } from '../../vector/text/formControls';
import { currentPart } from '../objects/page';
import { ClassicCreateContext, type EngineArguments } from './ClassicCreateContext';

/** By its command: the number by which the engine knows it, and whether it has a label. */
const kinds = new Map<string, { identifier: number; kind: FormControlKind; labelled?: true }>([
	['Pushbutton', { identifier: 302, kind: 'pushButton', labelled: true }],
	['CheckBox', { identifier: 305, kind: 'checkBox', labelled: true }],
	['RadioButton', { identifier: 303, kind: 'optionButton', labelled: true }],
	['Label', { identifier: 310, kind: 'label', labelled: true }],
	['GroupBox', { identifier: 308, kind: 'groupBox', labelled: true }],
	['Edit', { identifier: 309, kind: 'textBox' }],
	['ListBox', { identifier: 306, kind: 'listBox' }],
	['ComboBox', { identifier: 307, kind: 'comboBox' }],
	['Imagebutton', { identifier: 304, kind: 'imageButton' }],
	['FileControl', { identifier: 312, kind: 'fileSelection' }],
	['DateField', { identifier: 315, kind: 'dateField' }],
	['TimeField', { identifier: 316, kind: 'timeField' }],
	['NumericField', { identifier: 317, kind: 'numericField' }],
	['CurrencyField', { identifier: 318, kind: 'currencyField' }],
	['PatternField', { identifier: 319, kind: 'patternField' }],
	['ImageControl', { identifier: 314, kind: 'imageControl' }],
	['FormattedField', { identifier: 320, kind: 'formattedField' }],
	['ScrollBar', { identifier: 321, kind: 'scrollBar' }],
	['SpinButton', { identifier: 322, kind: 'spinButton' }],
]);

const TWIPS_PER_PIXEL = 15;

/** A picture of a control, with the size in CSS pixels for which it was made. */
interface Pictured {
	control: FormControl & { matrix?: MatrixValues };
	width: number;
	height: number;
}

export class ClassicFormControlCreateContext extends ClassicCreateContext {
	/** Of controls, as the engine knows it. */
	static readonly inventor = 0x31304d46;

	private pictures?: FormControlDrawer;
	shown: Pictured | null = null;
	/** One at a time: until it is there, the last one is stretched. */
	coming: Pictured | null = null;

	static makes(shape: string): boolean {
		return kinds.has(shape);
	}

	primitiveIn({ minX, minY, width, height }: Range2D): FormControl {
		const { kind, labelled } = kinds.get(this.shape)!;
		return {
			type: 'formControl',
			kind,
			matrix: [width, 0, 0, height, minX, minY],
			...(labelled && { label: _VYX(`.vyx:${this.shape}`) }),
		};
	}

	override drawTheObject(context: CanvasRenderingContext2D, box: Range2D, whole: boolean): boolean {
		if (!currentPart()) return false;
		this.pictures ??= formControlDrawers.make?.(() => app.sectionContainer.requestReDraw());
		// What draws them is loaded with the first one.
		if (!this.pictures) return false;
		const control = this.controlIn(this.pictures, context, box);
		if (!control) return true;
		if (!whole) context.globalAlpha = 0.5;
		this.pictures.render(context, control);
		return true;
	}

	private controlIn(
		pictures: FormControlDrawer,
		context: CanvasRenderingContext2D,
		box: Range2D,
	): FormControl | undefined {
		if (this.coming && pictures.hasPicture(this.coming.control)) {
			this.shown = this.coming;
			this.coming = null;
		}
		const control = this.primitiveIn(box);
		const [width, height] = [box.width, box.height].map((twips) => Math.round(twips / TWIPS_PER_PIXEL));
		if (!(width && height)) return undefined;
		const { shown } = this;
		if (!this.coming && !(shown?.width === width && shown.height === height)) {
			this.coming = { control, width, height };
			// Its picture is begun, and nothing drawn.
			pictures.render(context, control);
		}
		if (shown) shown.control.matrix = control.matrix;
		return shown?.control;
	}

	/** That of its kind would put it into the middle of the page. */
	override command(): string {
		return '.vyx:CreateControl';
	}

	override moreArguments(): EngineArguments {
		const { identifier } = kinds.get(this.shape)!;
		return {
			Identifier: { type: 'unsigned short', value: String(identifier) },
			Inventor: { type: 'unsigned long', value: String(ClassicFormControlCreateContext.inventor) },
			...this.idArgument(),
		};
	}

	override wasSent(box: Range2D): void {
		const { givenId: id } = this;
		if (id === undefined) return;
		const { minX: x, minY: y, width, height } = box;
		this.takeAsCreated({
			id,
			x,
			y,
			width,
			height,
			transform: [width, 0, 0, height, x, y],
			objectKind: ObjectKind.control,
			primitives: [this.primitiveIn(box)],
		});
	}
}
