/**
 * The bar above a spreadsheet with the content of the cell; `map.formulabar`. The server says what stands in it, and
 * the client describes its widgets. It counts as focused while what is typed shows there, though the keys go to the
 * document's text input.
 */

import { loadPart } from '../../app/loadPart';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { DomUtil } from '../../dom/DomUtil';
import type { TavloTileLayer } from '../../layer/tile/sheets/TavloTileLayer';
import type { DocumentView } from '../../map/DocumentView';
import { bars, type FocusRegion } from '../../map/view/focusRing';
import type { ReferenceMark } from '../../protocol/cells';
import { FORMULA_FIELD } from '../../protocol/dialogs/formulaField';
import { elementIdOf, type WidgetJSON } from '../../protocol/dialogs/widgets';
import { WindowId } from '../../protocol/dialogs/windows';
import { type FormulaFieldElement, formulabarEdit } from '../editable/formulaField/formulaField';
import { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { addWidgets, widget } from '../jsdialog/builder/widgetTable';
import type { JSDialogCallback } from '../jsdialog/builder/widgetTypes';
import { JSDialogComponent } from '../jsdialog/component/JSDialogComponent';
import type { DialogEvents } from '../jsdialog/events';
import { MessageRouter } from '../jsdialog/host/messageRouter';
import './formulaBar.css';

addWidgets([widget('formulabaredit', formulabarEdit)]);

const BUTTONS = 'formulabar-buttons-toolbox';

export class FormulaBar extends JSDialogComponent {
	/** The server hasn't opened the cell yet. A caret that goes meanwhile is that of the cell before. */
	private isOpening = false;
	/** Phones have few of them, and at first there are none. */
	private buttons: string[] = [];

	constructor(map: DocumentView) {
		super(map, 'FormulaBar', 'formulabar');
		this.createBuilder();
		this.setupContainer();
		this.registerMessageHandlers();
		this.markContainerContentOwner();
		this.builder.build(this.container, [
			{ id: BUTTONS, type: 'toolbox', children: [] },
			{
				id: 'formulabar-toolbox',
				type: 'toolbox',
				children: [{ id: FORMULA_FIELD, type: 'formulabaredit' }, expandButton(false)],
			},
		]);
		this.field.setReadOnly(!map.isEditMode());
		this.listen();
		bars.push(...this.regions());
		MessageRouter.flushPending('formulabar');
	}

	override createBuilder(): void {
		this.builder = new JSDialogBuilder({
			map: this.map,
			windowId: WindowId.Formulabar,
			cssClass: 'formulabar jsdialog',
			suffix: 'formulabar',
			callback: (...event) => this.onWidgetEvent(...event),
		});
	}

	override setupContainer(): void {
		const row = document.createElement('section');
		row.id = 'formulabar-row';
		row.ariaLabel = _('Formula bar');
		this.container = DomUtil.createWithId('div', 'formulabar', row);
		// Who presses the button beside the field goes on typing where they were.
		this.container.addEventListener('mousedown', (event) => {
			if (!this.field.contains(event.target as Node)) event.preventDefault();
		});
		this.container.addEventListener('click', (event) => this.leadBack(event.target as Element), true);
		this.container.addEventListener('keydown', ({ key }) => key === 'Escape' && this.map.focus());
		document.getElementById('toolbar-wrapper')!.after(row);
	}

	/** Who begins or ends a formula by a button goes on in the cell. */
	private leadBack(pressed: Element): void {
		if (pressed.closest('#startformula, #acceptformula, #cancelformula')) this.map.focus();
	}

	private listen(): void {
		const { map } = this;
		const { signal } = map;
		signal.addEventListener('abort', () => this.unregisterMessageHandlers());
		app.events.on('updatepermission', () => this.onPermission(), signal);
		map.on('editorgotfocus', () => this.isPickingCells() || this.blurField(), signal);
		map.on('updateparts', () => this.followSheet(), signal);
		app.events.on('TextCursorVisibility', ({ detail }) => this.onCaret(detail.visible), signal);
	}

	/** Called once there is all that its buttons need. */
	addButtons(): void {
		loadPart(() => import('./lateControls'))
			.then(({ formulaButtons, addFormulaPopups }) => {
				addFormulaPopups(this.map);
				const children = formulaButtons(app.file.textCursor.visible);
				this.buttons = children.map(({ id = '' }) => elementIdOf(id));
				this.builder.updateWidget(this.container, { id: BUTTONS, type: 'toolbox', children });
			})
			.catch(app.console.error);
	}

	private onPermission(): void {
		const canEdit = this.map.isEditMode();
		this.field.setReadOnly(!canEdit);
		for (const id of ['functiondialog', 'AutoSumMenu', 'startformula']) {
			this.order(id, canEdit ? 'enable' : 'disable');
		}
	}

	private order(id: string, action_type: string): void {
		if (!this.buttons.includes(id)) return;
		this.builder.executeAction(this.container, { control_id: id, action_type });
	}

	/** For F6: the field, and what stands beside it. */
	private regions(): FocusRegion[] {
		const { container, field, map } = this;
		const row = container.parentElement!;
		let opensCell = false;
		return [
			{
				available: () => map.isEditMode(),
				hasFocus: () => this.hasFocus() && map.hasFocus(),
				focus() {
					opensCell = !app.file.textCursor.visible;
					field.takeKeyboard();
					return true;
				},
				// Who only passes by leaves no cell open, in which the next letters would land.
				blur: () => {
					if (opensCell) map.acceptPendingCellEdit();
					this.blurField();
				},
			},
			{
				available: () => row.checkVisibility(),
				hasFocus: () => row.contains(document.activeElement),
				focus() {
					map.addressInputField?.focus();
					return row.contains(document.activeElement);
				},
			},
		];
	}

	get field(): FormulaFieldElement {
		return this.builder._findElement(this.container, FORMULA_FIELD) as FormulaFieldElement;
	}

	/** Menus of phones may cover its place. */
	showFormulabar(): void {
		this.container.parentElement!.hidden = false;
	}

	/** What is typed shows there. */
	hasFocus(): boolean {
		return this.field.classList.contains('focused');
	}

	/** What is typed shows in the field; the caret of the cell goes. */
	focusField(): void {
		this.isOpening = !app.file.textCursor.visible;
		this.setFocused(true);
	}

	blurField(): void {
		this.isOpening = false;
		this.setFocused(false);
	}

	private get layer(): TavloTileLayer {
		return this.map._docLayer as TavloTileLayer;
	}

	/** While cells for the formula are looked for on another sheet, its text only shows here. */
	private followSheet(): void {
		if (this.layer._isWritingElsewhere()) this.focusField();
	}

	/** A press on cells for the formula leaves the caret here; one on the text in its own cell takes it there. */
	private isPickingCells(): boolean {
		const { layer } = this;
		if (layer._isWritingElsewhere()) return true;
		const { x, y } = app.activeDocument.mouseControl.currentPosition;
		return layer._isWritingFormula() && !app.tavlo.cellCursor.rectangle.containsPoint([x, y]);
	}

	private onCaret(isVisible: boolean): void {
		if (isVisible) this.isOpening = false;
		else if (!this.isOpening) this.blurField();
		this.followSheet();
		this.order('startformula', isVisible ? 'hide' : 'show');
		for (const id of ['acceptformula', 'cancelformula']) this.order(id, isVisible ? 'show' : 'hide');
	}

	private setFocused(focused: boolean): void {
		if (focused === this.hasFocus()) return;
		this.field.classList.toggle('focused', focused);
		this.map._docLayer._updateCursorAndOverlay(false);
	}

	/** Colours the references in the formula. */
	setReferenceMarks(marks: ReferenceMark[]): void {
		this.field.setReferenceMarks(marks);
	}

	override onJSAction(event: DialogEvents['jsdialogaction']): boolean {
		const { id, jsontype, data } = event.data;
		if (jsontype !== this.allowedJsonType) return false;
		this.builder.setWindowId(id);
		if (data.control_id !== FORMULA_FIELD) return super.onJSAction(event);
		if (data.action_type === 'setText') {
			this.field.setText(data.text ?? '', data.selection?.split(';') ?? [0, 0, 0, 0]);
		} else if (data.action_type === 'grab_focus') this.focusField();
		else return super.onJSAction(event);
		return true;
	}

	private onWidgetEvent(...[type, event, object, data, builder]: Parameters<JSDialogCallback>): unknown {
		if (object.id === 'expand') {
			this.toggleMultiLine();
			return true;
		}
		if (type === 'toolbutton') {
			app.dispatcher.dispatch(String(object.id));
			return true;
		}
		const { map } = this;
		if (event === 'grab_focus') {
			if (!map.isEditMode()) return false;
			this.focusField();
		}
		map._textInput._followMyCursor();
		const isField = object.id === FORMULA_FIELD;
		return this.builder._defaultCallbackHandler(isField ? 'drawingarea' : type, event, object, data, builder);
	}

	private toggleMultiLine(): void {
		const isExpanded = this.container.classList.toggle('expanded');
		this.field.classList.toggle('expanded', isExpanded);
		this.builder.updateWidget(this.container, expandButton(isExpanded));
	}
}

function expandButton(isExpanded: boolean): WidgetJSON {
	return {
		id: 'expand',
		type: 'pushbutton',
		text: isExpanded ? _('Collapse Formula Bar') : _('Expand Formula Bar'),
		symbol: isExpanded ? 'SPIN_UP' : 'SPIN_DOWN',
	};
}
