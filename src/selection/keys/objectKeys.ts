/**
 * Keys for the selected objects, ahead of the server. A text that is written in has all keys, from the input on by which the
 * server begins it: whoever types a letter and takes it back must not lose the shape.
 */

import { sendWaitingInput } from '../../app/connection/sendInput';
import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import { Matrix2D } from '../../geometry/Matrix2D';
import type { XY } from '../../geometry/XY';
import { ClassicShapeCreateContext } from '../creating/ClassicShapeCreateContext';
import { MovingInSpaceInteraction } from '../drags/inSpace';
import { heldOnThePage, transformObjects } from '../drags/moving';
import type { GraphicSelection } from '../GraphicSelection';
import { showTheWholeGraphic } from '../handles/crop/cropTo';
import { canBeMoved } from '../handles/permissions';
import { Interaction } from '../Interaction';
import { boxOfAll } from '../objects/boxes';
import { theOnesThatDraw } from '../objects/nesting';
import { currentPart, entriesOf } from '../objects/page';
import { RenderGeometrySection } from '../objects/RenderGeometrySection';
import { changeOutbox, codeOf } from './ChangeOutbox';
import { arrowWay, isZero, stepFor } from './EditSteps';

const holdsAny = ({ ctrlKey, altKey, metaKey }: KeyboardEvent) => ctrlKey || altKey || metaKey;

const selectsAll = ({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent) =>
	key.toLowerCase() === 'a' && (ctrlKey || metaKey) && !altKey && !shiftKey;

const modifierKeys = new Set(['Shift', 'Control', 'Alt', 'AltGraph', 'Meta', 'CapsLock']);

export const objectKeys = {
	/** True when the key is used up. */
	handleKeyboard(this: GraphicSelection, event: KeyboardEvent): boolean {
		// A double click may have opened a text.
		app.activeDocument.mouseControl.flushPendingClick();
		const isUsed = !this.textIsBeingEdited() && !this.serverLeads(event) && this.useKey(event);
		if (!isUsed && !modifierKeys.has(event.key)) this.passedOn = app.file.inputSequence + 1;
		return isUsed;
	},

	/**
	 * Whether only the server knows which objects there are and which are selected, as it has yet to answer the last key that
	 * was passed on to it, or a command. What is pressed until then is passed on, too: it means the same there.
	 */
	serverLeads(this: GraphicSelection, { key }: KeyboardEvent): boolean {
		if (!RenderManager.drawsSlidesFromVectors()) return false;
		const isUndoing = changeOutbox.undoOnItsWay();
		// These wait for it, and are handled then.
		if (isUndoing && this.hasActiveSelection() && arrowWay(key)) return false;
		// Some keys are for nobody, and nothing has left.
		const isPassedOn = this.passedOn !== undefined && this.passedOn <= app.file.inputSequence;
		if (!isUndoing) return isPassedOn;
		this.sendTheKeysHeldBack();
		return true;
	},

	useKey(this: GraphicSelection, event: KeyboardEvent): boolean {
		const { key } = event;
		if (selectsAll(event) && RenderManager.drawsSlidesFromVectors() && app.map.isEditMode()) {
			app.map.sendVyxCommand('.vyx:SelectAll');
			return true;
		}
		if (!this.hasActiveSelection()) {
			if (!RenderManager.drawsSlidesFromVectors()) return false;
			const way = arrowWay(key);
			return way ? Interaction.context().arrowKey(way, event) : this.travelByKey(event);
		}
		const isDragged = (this.selectionSection ?? this.handlesSection)?.isDragged();
		if (isDragged || RenderGeometrySection.dragSelect) return key !== 'Escape';
		if (key === 'Escape' && this.selectionSection?.pathPoints.stopAdding()) return true;
		if ((key === 'Delete' || key === 'Backspace') && !holdsAny(event)) {
			if (this.selectionSection?.deleteThePointByKey()) return true;
			// It may be for a text to which the undo leads: the server knows.
			if (changeOutbox.undoOnItsWay()) this.sendTheKeysHeldBack();
			else if (this.deleteTheObjectsHere()) return true;
		}
		// Only what is used here is held back, or it would never reach the server.
		if (changeOutbox.undoOnItsWay() && arrowWay(key) && RenderManager.drawsFromObjects()) {
			this.holdTheKeyBack(event);
			this.selectionSection?.showTheHoldBack();
			return true;
		}
		if (changeOutbox.byAKey(event, () => this._useKey(event))) return true;
		if ((key === 'Enter' || key === 'F2') && !holdsAny(event) && !event.shiftKey) this.textBegins(1);
		return false;
	},

	_useKey(this: GraphicSelection, event: KeyboardEvent): boolean {
		if (!RenderManager.drawsFromObjects()) return false;
		if (this.selectionSection?.travel.keyboard(event)) return true;
		const { key } = event;
		const context = Interaction.context();
		if (key === 'Escape' && this.cropping) {
			// The picture stays selected: it may have to be sized next.
			this.toggleCropping();
			return true;
		}
		if (key === 'Escape') return context.escape();
		if (this.travelByKey(event)) return true;
		if (isZero(event) && !event.shiftKey) {
			if (showTheWholeGraphic() || this.selectionSection?.standUpright()) return true;
		}
		if (key === 'Enter' && !holdsAny(event) && !event.shiftKey) return context.enterKey();
		const way = arrowWay(key);
		return way !== undefined && context.arrowKey(way, event);
	},

	/** From object to object, and into and out of groups. */
	travelByKey(this: GraphicSelection, { key, shiftKey, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean {
		const context = Interaction.context();
		const isCommand = ctrlKey || metaKey;
		if (key === 'Tab') return !isCommand && !altKey && context.tabKey(!shiftKey);
		if (key === 'Home' || key === 'End') return isCommand && !shiftKey && context.toAnEnd(key === 'Home');
		if (key !== 'F3' || shiftKey || altKey) return false;
		return isCommand ? context.leaveKey() : context.enterKey();
	},

	/** The selected objects go one step. What can't be moved stays: the server would only ask those that are selected. */
	moveByKey(this: GraphicSelection, towards: XY, event: KeyboardEvent): boolean {
		const { selectedObjectIDs: ids } = this;
		if (!canBeMoved(ids)) return true;
		const step = stepFor(event);
		const inSpace = MovingInSpaceInteraction.begin(ids, { x: 0, y: 0 });
		if (inSpace) {
			inSpace.finish({ x: towards.x * step, y: towards.y * step }, event);
			return true;
		}
		const { x, y } = heldOnThePage(ids, { x: towards.x * step, y: towards.y * step });
		if (!(x || y)) return true;
		if (!transformObjects(ids, new Matrix2D(1, 0, 0, 1, x, y))) return false;
		const box = boxOfAll(theOnesThatDraw(ids));
		const { viewedRectangle } = app.activeDocument.activeLayout;
		if (box && !viewedRectangle.containsPoint([box.centerX, box.centerY])) this.showTheObjects(ids);
		return true;
	},

	// --- Until an undo is answered, arrow keys wait

	holdTheKeyBack(this: GraphicSelection, event: KeyboardEvent): void {
		this.keysHeldBack.push(event);
		if (this.keysHeldBack.length === 1) changeOutbox.whenTheUndosAreIn(() => this.handleTheKeysHeldBack());
	},

	/** Releases keep their place among the presses. */
	noteTheRelease(this: GraphicSelection, event: KeyboardEvent): void {
		if (this.keysHeldBack.length) this.keysHeldBack.push(codeOf(event));
	},

	handleTheKeysHeldBack(this: GraphicSelection): void {
		for (const held of this.keysHeldBack.splice(0)) {
			if (typeof held === 'string') changeOutbox.keyIsUp(held);
			else if (!this.handleKeyboard(held)) app.map.keyboard._sendPress(held);
		}
	},

	/** Something is about to leave that was pressed behind them: the server knows what all of it is for. */
	sendTheKeysHeldBack(this: GraphicSelection): void {
		for (const held of this.keysHeldBack.splice(0))
			if (typeof held !== 'string') app.map.keyboard._sendPress(held);
	},

	// --- Texts of objects

	textIsBeingEdited(this: GraphicSelection): boolean {
		return (
			(app.file.textCursor.visible && !this.isCaretOfTheTextLeft()) ||
			this.textBeginsWith !== undefined ||
			this.objectUnderTextEdit() !== undefined
		);
	},

	/** The server may show it for a press that was made before the text was left. */
	isCaretOfTheTextLeft(this: GraphicSelection): boolean {
		const { visible, object } = app.file.textCursor;
		return visible && object !== undefined && object === this.textLeft;
	},

	/** In whose text this view writes. */
	objectUnderTextEdit(this: GraphicSelection): number | undefined {
		return this.textsOpenOnThePage().find((id) => id !== this.textLeft);
	},

	textsOpenOnThePage(this: GraphicSelection): number[] {
		const data = RenderManager.drawsFromObjects() && currentPart();
		const ownView = app.map._docLayer._viewId;
		if (!data || ownView === undefined) return [];
		return entriesOf(data).flatMap(({ kind, viewId, parent }) =>
			kind === 'texteditoverlay' && viewId === ownView && parent ? [parent] : [],
		);
	},

	/** With so many inputs that leave next, the server may open a text. */
	textBegins(this: GraphicSelection, inputs: number): void {
		if (!app.map.isEditMode()) return;
		// It may be the same one again.
		if (this.selectedObjectIDs.includes(this.textLeft!)) this.textLeft = undefined;
		// Or one of those would get the number.
		sendWaitingInput();
		this.textBeginsWith = app.file.inputSequence + inputs;
	},

	/** Text is about to be sent: with an object selected it goes into that, and shows there at once. */
	beginTheEditByTyping(this: GraphicSelection, text: string): void {
		this.sendTheKeysHeldBack();
		// It goes behind a picture.
		if (app.map._docLayer.isPennar() && this.hasActiveSelection()) this.textBegins(1);
		if (!RenderManager.drawsSlidesFromVectors()) return;
		if (ClassicShapeCreateContext.beginTheEditByTyping(text) || this.textIsBeingEdited()) return;
		// Without an object the server chooses one: the keys behind the letter are for that text, too.
		this.textBegins(1);
		if (!this.hasActiveSelection()) return;
		const [objectId, ...others] = this.selectedObjectIDs;
		const data = currentPart();
		if (data && objectId !== undefined && !others.length) RenderManager.openTextOf(data, objectId);
	},
};
