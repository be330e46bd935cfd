/**
 * The controls of forms, which work over the page exactly where it has them. What people do with one goes to the engine,
 * and what comes of it returns with the page: then the control is made anew. Here is who has which element; what it can do
 * is in the topics beside this file.
 */

import { vectorChanges } from '../../app/vector/VectorChangeListeners';
import type { VectorPartData } from '../../app/vector/VectorPartData';
import { app } from '../../core/app';
import { addTopics, joinTopics } from '../../core/joinTopics';
import { Matrix2D } from '../../geometry/Matrix2D';
import { type FormControl, formControlAction } from '../../protocol/vectors/formControls';
import { ObjectKind } from '../../protocol/vectors/pages';
import type { Primitive } from '../../protocol/vectors/primitives';
import { sizeOf, twipsPerPixel } from './elements';
import { typableFields } from './fields/typableFields';
import { focusOrder } from './focusOrder';
import { images } from './images';
import { lists } from './lists';
import { making } from './making';
import { openParts } from './openParts';
import { values } from './values';

const topics = joinTopics(making, focusOrder, openParts, typableFields, lists, values, images);
type Topics = typeof topics;

export interface FormControlLayer extends Topics {}

interface ElementEntry {
	/** What the element was made from, as text. */
	built: string;
	/** Made for a view that only reads. */
	isReadOnly: boolean;
	/** The latest that the engine has said of the control. */
	primitive: FormControl;
	element: HTMLElement;
	/** What stood there when the element sent something last. Only what comes later is an answer. */
	known?: FormControl;
	/**
	 * For each message that hasn't been answered: whether it said how the control is from now on. Until the answer, the
	 * engine knows less than the element.
	 */
	unanswered: boolean[];
}

/** A field in which people write. */
export interface Draft {
	/** Something stands there that the engine hasn't got. */
	isUnsent(): boolean;
	send(): void;
}

/** After these the engine has from the client how the control is; by others it finds out itself. */
const settling = new Set(['state', 'text', 'time', 'date', 'select', 'value']);

export class FormControlLayer {
	static {
		addTopics(FormControlLayer, topics);
	}

	/** By the object's id. */
	readonly _elements = new Map<number, ElementEntry>();
	/** From back to front. */
	_shownOrder: readonly number[] = [];
	/** The first control takes the keyboard when controls show next. */
	_autoFocusPending = true;
	/** The form controls were objects to be designed until now. */
	_leavingDesignMode = false;
	/** The id of the page whose controls are shown; empty while there are none. */
	shownPart = '';
	_holder?: HTMLElement;
	/** The id of the control that had the keyboard last. */
	_lastFocused?: number;
	/** What can't be shown costs only itself, and one line in the log. */
	readonly _broken = new WeakSet<FormControl>();
	/** By the control's element. */
	readonly _drafts = new WeakMap<HTMLElement, Draft>();

	constructor() {
		vectorChanges.add((answered) => this._noteAnswers(answered));
	}

	/** The page's corner lies there on the canvas, in core pixels; `scale` is core pixels a twip. */
	update(data?: VectorPartData, originX = 0, originY = 0, scale = 1): void {
		this.shownPart = data ? String(data.partId) : '';
		const isDesignMode = app.map.isFormControlDesignMode();
		if (isDesignMode) {
			this._autoFocusPending = true;
			if (app.map.areFormControlsObjects()) this._leavingDesignMode = true;
		}
		this._holder?.classList.remove('zooming');
		const shown = data && !isDesignMode ? controlsOf(data) : new Map<number, FormControl>();
		this._shownOrder = [...shown.keys()];
		for (const [id, model] of shown) {
			if (this._broken.has(model)) continue;
			try {
				this._place(id, model, originX, originY, scale);
			} catch (failure) {
				this._broken.add(model);
				app.console.error(`The control ${id} can not be shown:`, failure);
			}
		}
		for (const [id, { element }] of this._elements) if (!shown.has(id)) this._remove(id, element);
		if (data && !isDesignMode && this._autoFocusPending) this._focusFirstControl();
	}

	/** Until the next update. Whoever writes in a control goes on after it. */
	hide(): void {
		this._holder?.classList.add('zooming');
	}

	_place(id: number, model: FormControl, originX: number, originY: number, scale: number): void {
		const matrix = Matrix2D.fromArray(model.matrix);
		if (!matrix) return;
		const isReadOnly = !app.map.isEditMode();
		let entry = this._elements.get(id);
		if (!entry || this._isOutdated(entry, model, isReadOnly)) entry = this._remake(id, model, isReadOnly);
		entry.primitive = model;
		this._showImageOf(entry.element, model);
		const { x, y } = matrix.apply(0, 0);
		const [left, top] = [originX + x * scale, originY + y * scale].map((place) => place / app.dpiScale);
		Object.assign(entry.element.style, {
			left: `${left}px`,
			top: `${top}px`,
			transform: `scale(${(scale * twipsPerPixel) / app.dpiScale})`,
		});
	}

	/** Whoever writes in a control keeps it as it is, and so does who is ahead of the engine. */
	_isOutdated(entry: ElementEntry, model: FormControl, isReadOnly: boolean): boolean {
		const { element, built, known, unanswered } = entry;
		if (this._drafts.get(element)?.isUnsent() || unanswered.includes(true) || known === model) return false;
		if (element.querySelector('.vector-form-open-part')) return false;
		if (built !== textOf(model) || entry.isReadOnly !== isReadOnly) return true;
		// The engine has refused what was done, or made the same of it.
		return known !== undefined && !element.contains(document.activeElement);
	}

	_remake(id: number, model: FormControl, isReadOnly: boolean): ElementEntry {
		const old = this._elements.get(id)?.element;
		const focused = old?.contains(document.activeElement) ? document.activeElement : null;
		const element = this._make(id, isReadOnly ? { ...model, readOnly: true } : model);
		const entry = { built: textOf(model), isReadOnly, primitive: model, element, unanswered: [] };
		this._elements.set(id, entry);
		if (old) old.replaceWith(element);
		else this._holderElement().append(element);
		if (focused) this._focusAgain(id, focused);
		return entry;
	}

	_sendDrafts(): void {
		for (const { element } of this._elements.values()) this._drafts.get(element)?.send();
	}

	/** What stands in it goes out first: its page may only have been left. */
	_remove(id: number, element: HTMLElement): void {
		this._drafts.get(element)?.send();
		this._closeOpenPart(element);
		this._elements.delete(id);
		element.remove();
	}

	_send(id: number, action: string, value: string | number = ''): void {
		const entry = this._elements.get(id);
		if (entry) {
			entry.known = entry.primitive;
			entry.unanswered.push(settling.has(action));
		}
		app.socket.sendMessage(formControlAction.write({ id, action, value: String(value) }));
	}

	/** Each message is answered by a change with its control. A whole page includes all of them. */
	_noteAnswers(answered?: readonly number[]): void {
		if (answered) for (const id of answered) this._elements.get(id)?.unanswered.shift();
		else for (const { unanswered } of this._elements.values()) unanswered.length = 0;
	}

	/** Covers the canvas, and lets the pointer through where no control is. */
	_holderElement(): HTMLElement {
		if (this._holder?.isConnected) return this._holder;
		const { signal } = app.map;
		const holder = document.createElement('div');
		holder.className = 'vector-form-controls';
		document.getElementById('canvas-container')?.append(holder);
		// What is dragged on the page goes on over the controls.
		const onPress = ({ target }: Event) =>
			holder.classList.toggle('passing', !holder.contains(target as Node));
		window.addEventListener('pointerdown', onPress, { capture: true, signal });
		const onRelease = () => holder.classList.remove('passing');
		for (const type of ['pointerup', 'pointercancel']) {
			window.addEventListener(type, onRelease, { capture: true, signal });
		}
		holder.addEventListener('input', () => this._bringIntoSight());
		// Who closes the page may be in the middle of a field.
		window.addEventListener('beforeunload', () => this._sendDrafts(), { signal });
		// What had to wait while somebody was in a control.
		holder.addEventListener('focusout', () => app.sectionContainer.requestReDraw());
		if (!this._holder) app.events.on('updatepermission', () => app.sectionContainer.requestReDraw(), signal);
		this._holder = holder;
		return holder;
	}
}

export const VectorFormControlLayer = new FormControlLayer();

/** Asked for in each frame; a model never changes. */
const texts = new WeakMap<FormControl, string>();

/** A control that only moves stays the same element. */
function textOf(model: FormControl): string {
	let text = texts.get(model);
	if (text === undefined) {
		text = JSON.stringify({ ...model, matrix: undefined, ...sizeOf(model) });
		texts.set(model, text);
	}
	return text;
}

/** By their objects' ids, from back to front. */
function controlsOf({ order, objects }: VectorPartData): Map<number, FormControl> {
	const controls = new Map<number, FormControl>();
	for (const id of order) {
		const entry = objects.get(id);
		const model = entry?.objectKind === ObjectKind.control && primitiveIn(entry.primitives);
		if (model) controls.set(id, model);
	}
	return controls;
}

function primitiveIn(primitives: readonly Primitive[] | undefined): FormControl | undefined {
	// As the server sent them.
	if (!Array.isArray(primitives)) return undefined;
	for (const primitive of primitives) {
		const found = primitive.type === 'formControl' ? primitive : primitiveIn(primitive.children);
		if (found) return found as FormControl;
	}
	return undefined;
}
