/**
 * Formatted text in dialogs and panels, in which the engine itself writes: slide notes, for one. The page shows what
 * the engine has, the caret included, and tells it of every key. From "focus" to "blur" the engine edits the text:
 * commands are for it then, also while the buttons of a bar have the focus.
 */

import { QFUtil } from '../../../app/QFUtil';
import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import type { EditedText } from '../../../map/controls';
import type {
	EditEngineJSON,
	EditEngineModel,
	EditEngineSelection,
} from '../../../protocol/dialogs/richTexts';
import type { JSDialogBuilder } from '../../jsdialog/builder/JSDialogBuilder';
import type { WidgetElement } from '../../jsdialog/builder/widgetTypes';
import { SetupA11yLabelForNonLabelableElement } from '../../jsdialog/focus/names';
import { setCaretRange } from '../offsets';
import { drawParagraphs } from './paragraphs';
import { RichTextInput } from './RichTextInput';
import * as selections from './selections';
import '../documentText.css';
import './richText.css';

/** Their buttons show whether something is selected here. */
const copyCommands = ['.vyx:Copy', '.vyx:Cut'];
/** Milliseconds for which the engine may still answer what was done before a selection. */
const ANSWER_TIME = 1000;

export class RichTextField implements EditedText {
	readonly element: WidgetElement;
	/** As the engine has given it, or was told. */
	selection = selections.caretAtStart;
	private input?: RichTextInput;
	/** The newest there is. */
	private model: EditEngineModel;
	private isUpdateDue = false;
	/** The newest waits for the end of a press. */
	private isOutdated = false;
	/** The pointer is selecting. */
	private isPressed = false;
	/** The pointer has selected something of which the engine doesn't know yet. */
	private hasNewSelection = false;
	/** What the engine was told last, until it has it: older answers would put the caret in its place. */
	private told?: { selection: EditEngineSelection; text: string; at: number };
	private isMenuOpen = false;
	/** Ends when the engine edits the text no longer. */
	private editing?: AbortController;

	constructor(
		parent: HTMLElement,
		data: EditEngineJSON,
		private readonly builder: JSDialogBuilder,
	) {
		const { map, options, signal } = builder;
		this.element = builder._createIdentifiable(
			'div',
			`ui-document-text ui-editengine ${options.cssClass}`,
			parent,
			data,
		);
		const { element } = this;
		element.role = 'textbox';
		element.ariaMultiLine = 'true';
		element.spellcheck = false;
		element.setAttribute('autocorrect', 'off');
		element.tabIndex = 0;
		SetupA11yLabelForNonLabelableElement(element, data, builder);
		if (!data.labelledBy) element.ariaLabel ||= _('Text');
		element.onFocus = () => element.focus();
		element.onEditEngineUpdate = (data: EditEngineJSON) => {
			this.model = data.data ?? (data as EditEngineModel);
			this.updateSoon();
		};
		element.onEditEngineMenu = (isOpen) => {
			this.isMenuOpen = isOpen;
			selections.highlight(element, isOpen ? this.selection : undefined);
		};
		this.model = data.data ?? (data as EditEngineModel);
		this.show();

		signal.addEventListener('abort', () => this.stopEditing());
		// The engine goes on in the field that takes the place of one.
		const replaced = builder._findReplaced(data);
		if (replaced && map.editedText?.element === replaced) this.startEditing();
	}

	private get hasFocus(): boolean {
		return this.element.ownerDocument.activeElement === this.element;
	}

	private get isEditable(): boolean {
		return this.element.contentEditable === 'true';
	}

	private send(action: string, data: object = {}): void {
		this.builder.callback('customwidget', action, this.element, JSON.stringify(data), this.builder);
	}

	// --- What the engine has

	/** The answers to a few quick keys come together, and only the last one counts. */
	private updateSoon(): void {
		if (this.isUpdateDue) return;
		this.isUpdateDue = true;
		app.layoutingService.appendLayoutingTask(() => {
			this.isUpdateDue = false;
			// An input method at work would lose its place.
			if (this.input?.isComposing) return;
			// The press would go on with the engine's selection in place of its own.
			if (this.isPressed) this.isOutdated = true;
			else this.update();
		});
	}

	private update(): void {
		this.isOutdated = false;
		this.settleSelection();
		const wasEditable = this.isEditable;
		this.show();
		this.keepNewSelection();
		if (!wasEditable && this.isEditable && this.hasFocus && this.element.ownerDocument.hasFocus())
			this.onFocus();
		if (this.isMenuOpen || (this.editing && !this.hasFocus))
			selections.highlight(this.element, this.selection);
		if (this.hasFocus) {
			this.select();
			selections.scrollCaretIntoView(this.element);
		} else if (selections.selectedRange(this.element)) {
			// Some browsers show the caret also where the focus isn't.
			this.element.ownerDocument.getSelection()!.removeAllRanges();
		}
	}

	private show(): void {
		const { element, model } = this;
		const paragraphs = drawParagraphs(model);
		const isReadOnly = model.readOnly === true;
		element.contentEditable = String(!isReadOnly);
		element.ariaReadOnly = String(isReadOnly);
		if (!isReadOnly && !this.input) this.listen();
		element.classList.toggle('ui-editengine-placeholder', model.placeholder === true);
		this.showLock();
		element.replaceChildren(...paragraphs);
		this.selection = model.selection ?? selections.caretAtStart;
	}

	private keepNewSelection(): void {
		const { told } = this;
		if (!told) return;
		const isAnswered =
			selections.isSameSelection(told.selection, this.selection) || told.text !== textOf(this.model);
		if (isAnswered || performance.now() - told.at > ANSWER_TIME) this.told = undefined;
		else this.selection = told.selection;
	}

	private showLock(): void {
		const { lockedBy } = this.model;
		const { dataset, style } = this.element;
		if (lockedBy === undefined) {
			delete dataset.lockedBy;
			style.removeProperty('--editengine-locked-color');
			return;
		}
		const name = this.builder.map.getViewName(lockedBy);
		dataset.lockedBy = name ? _('%1 is editing').replace('%1', () => name) : _('Another user is editing');
		const color = QFUtil.rgbToHex(QFUtil.getViewIdColor(lockedBy));
		style.setProperty('--editengine-locked-color', color);
	}

	/** Shows the engine's selection as the page's. */
	private select(): void {
		const range = selections.rangeOf(this.element, this.selection);
		if (range) {
			setCaretRange(range.startContainer, range.startOffset, range.endContainer, range.endOffset);
		}
	}

	// --- Who has the focus while the engine edits the text

	focus(): boolean {
		const { isConnected } = this.element;
		if (isConnected) this.element.focus();
		else this.stopEditing();
		return isConnected;
	}

	enterAgain(): void {
		this.send('focus');
		this.send('selection', this.selection);
	}

	goTo(selection: EditEngineSelection): void {
		this.reportSelection(selections.rangeOf(this.element, selection));
		this.select();
	}

	insert(text: string): void {
		this.element.editEnginePendingPasteText = text;
		this.element.dispatchEvent(new ClipboardEvent('paste'));
	}

	/** People go on elsewhere. */
	release(): void {
		if (!this.editing) return;
		this.stopEditing();
		this.send('blur');
	}

	private onFocus(): void {
		selections.highlight(this.element);
		this.select();
		if (this.editing) return;
		this.builder.map.editedText?.release();
		this.startEditing();
		this.send('focus');
	}

	private onBlur({ relatedTarget }: FocusEvent): void {
		if (!this.editing) return;
		if (isCommandControl(relatedTarget)) selections.highlight(this.element, this.selection);
		else this.release();
		this.restoreCopyStates();
	}

	private startEditing(): void {
		this.builder.map.editedText = this;
		this.editing = new AbortController();
		const { signal } = this.editing;
		const page = this.element.ownerDocument;
		const onArrival = ({ target }: Event) => this.leaveFor(target as Node);
		page.addEventListener('focusin', onArrival, { signal });
		// A press on the document gives the focus to nobody, and the document takes it only from nobody.
		page.addEventListener('pointerdown', onArrival, { signal, capture: true });
		page.addEventListener('selectionchange', () => this.showCopyStates(), { signal });
		page.addEventListener('click', (event) => this.expectCommand(event), { signal, capture: true });
	}

	private stopEditing(): void {
		if (!this.editing) return;
		this.editing.abort();
		this.editing = undefined;
		selections.highlight(this.element);
		const { map } = this.builder;
		if (map.editedText === this) map.editedText = undefined;
	}

	/** A button may select something else. */
	private expectCommand({ target }: Event): void {
		if (this.element.contains(target as Node)) return;
		// Cut takes what is selected now.
		setTimeout(() => {
			this.told = undefined;
		});
	}

	private leaveFor(target: Node): void {
		this.settleSelection();
		if (this.element.contains(target) || isCommandControl(target)) return;
		this.element.blur();
		this.release();
	}

	// --- What is selected with the pointer

	private listen(): void {
		const { element } = this;
		this.input = new RichTextInput(
			element,
			(action, data) => this.sendInput(action, data),
			(place) => this.reportSelection(place),
			() => this.update(),
		);
		element.addEventListener('focus', () => this.onFocus());
		element.addEventListener('blur', (event) => this.onBlur(event));
		element.addEventListener('mousedown', () => {
			this.isPressed = true;
			element.ownerDocument.addEventListener('mouseup', () => this.onRelease(), { once: true });
		});
		element.addEventListener('contextmenu', (event) => {
			event.preventDefault();
			this.reportSelection();
			this.send('contextmenu');
		});
	}

	/** The browser may still change it after the event. */
	private onRelease(): void {
		this.isPressed = false;
		this.hasNewSelection = true;
		app.layoutingService.appendLayoutingTask(() => {
			if (this.isOutdated && !this.isPressed) this.update();
			else this.settleSelection();
		});
	}

	/** Whatever people do right after a click means the place of the click. */
	private settleSelection(): void {
		if (this.hasNewSelection) this.reportSelection();
	}

	private reportSelection(range: AbstractRange | undefined = selections.selectedRange(this.element)): void {
		this.hasNewSelection = false;
		const selection = range && selections.readRange(this.element, range);
		if (!selection || selections.isSameSelection(selection, this.selection)) return;
		this.selection = selection;
		this.told = { selection, text: textOf(this.model), at: performance.now() };
		this.send('selection', selection);
	}

	private sendInput(action: string, data: object): void {
		// Its end may have been outside the window.
		this.isPressed = false;
		this.settleSelection();
		this.told = undefined;
		this.send(action, data);
	}

	// --- The buttons that copy and cut

	private showCopyStates(): void {
		if (!this.hasFocus) return;
		const range = selections.selectedRange(this.element);
		const state = range && !range.collapsed ? 'enabled' : 'disabled';
		for (const commandName of copyCommands) {
			this.builder.map.fire('commandstatechanged', { commandName, state, uiOnly: true });
		}
	}

	/** The commands for copying are for the document again. */
	private restoreCopyStates(): void {
		const { map } = this.builder;
		for (const commandName of copyCommands) {
			const { value, isEnabled } = map.stateChangeHandler.statusOf(commandName);
			const state = isEnabled ? (value ?? '') : 'disabled';
			map.fire('commandstatechanged', { commandName, state, uiOnly: true });
		}
	}
}

const textOf = ({ paragraphs }: EditEngineModel) => paragraphs?.map(({ text }) => text).join('\n') ?? '';

/** Bars, panels and dialogs, whose commands are for the text that is being edited. */
function isCommandControl(target: EventTarget | null): boolean {
	if (!(target instanceof Element)) return false;
	const controls =
		'#toolbar-wrapper, #sidebar-dock-wrapper, .modalpopup, .jsdialog-window, .jsdialog-overlay';
	if (target.closest(controls)) return true;
	const content = target.ownerDocument.getElementById('main-document-content');
	return content !== null && !content.contains(target);
}

export function editEngine(parent: HTMLElement, data: EditEngineJSON, builder: JSDialogBuilder): boolean {
	new RichTextField(parent, data, builder);
	return false;
}

/** Gives the focus back to the text that the engine edits. False when there is none. */
export function focusEditEngineHoldingFocus(): boolean {
	return app.map.editedText?.focus() ?? false;
}
