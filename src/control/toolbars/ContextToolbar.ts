/**
 * The few buttons that float beside a text that was selected with the mouse; `map.contextToolbar`. The keyboard stays
 * in the document: who selects with it has shortcuts for them.
 */

import { _VYX } from '../../app/commandTexts/commandLabel';
import { app } from '../../core/app';
import { _ } from '../../core/translate';
import { SimplePoint } from '../../geometry/SimplePoint';
import { TextSelections } from '../../layer/TextSelections';
import type { DocumentView } from '../../map/DocumentView';
import type { WidgetJSON } from '../../protocol/dialogs/widgets';
import type { HostButton } from '../../protocol/windowMessages/hostMessages';
import type { JSDialogBuilder } from '../jsdialog/builder/JSDialogBuilder';
import { cleanOpts, describeHostButton } from '../toolButtons/hostTools';
import { makeToolbarBuilder } from './toolbarBuilder';
import './contextToolbar.css';

/** Milliseconds: a double click may still become a triple one. */
const REST = 300;
/** CSS pixels between it and the text. */
const GAP = 8;

const commands = ['Bold', 'Italic', 'Underline', 'Color', 'InsertAnnotation', 'HyperlinkDialog'];

export class ContextToolbar {
	/** The selected text is dragged. */
	private hiddenForDrag = false;
	private readonly _element = document.createElement('div');
	private _builder?: JSDialogBuilder;
	/** The last thing done in the document was to let the mouse go. */
	private _isByMouse = false;
	private _timer?: number;

	constructor(private readonly _map: DocumentView) {
		this._element.className = 'context-toolbar';
		this._element.role = 'toolbar';
		this._element.ariaLabel = _('Selected text');
		this._element.hidden = true;
		document.getElementById('document-container')!.append(this._element);
		_map.on('caretreported', () => this.hiddenForDrag && this.endDrag(), _map.signal);
	}

	showContextToolbar(): void {
		window.clearTimeout(this._timer);
		this._timer = window.setTimeout(() => this._show(), REST);
	}

	hideContextToolbar(): void {
		window.clearTimeout(this._timer);
		this._element.hidden = true;
	}

	/** The selected text is dragged: until the caret is told of again. */
	hideForDrag(): void {
		this.hiddenForDrag = true;
		this.hideContextToolbar();
	}

	/** Of the page that frames the editor. */
	insertAdditionalContextButton(button: HostButton): void {
		this._map.uiManager.insertContextualButton(button);
	}

	/** Builds the toolbar anew where it shows: other buttons belong to it now. */
	refresh(): void {
		if (this._element.hidden) return;
		this._build();
		this._place();
	}

	private endDrag(): void {
		this.hiddenForDrag = false;
		this.showContextToolbar();
	}

	/** A hovering mouse does nothing. */
	setLastInputEventType({ input, type }: { input: 'mouse' | 'key'; type: string }): void {
		if (type === 'move') return;
		this._isByMouse = input === 'mouse' && type === 'buttonup';
		if (this._isByMouse) this.showContextToolbar();
		else this.hideContextToolbar();
	}

	onVisibleAreaChanged(): void {
		if (!this._element.hidden) this._place();
	}

	private _show(): void {
		const isCells = app.tavlo.cellCursor.visible && !app.file.textCursor.visible;
		const isWanted = this._isByMouse && TextSelections.isActive() && !isCells && this._map.isEditMode();
		if (!isWanted || this.hiddenForDrag) return;
		this._build();
		this._element.hidden = false;
		this._place();
	}

	private _build(): void {
		const { _map: map, _element: element } = this;
		this._builder?.end();
		element.replaceChildren();
		this._builder = makeToolbarBuilder(map);
		const own = commands.map((name): WidgetJSON => {
			const command = `.vyx:${name}`;
			const id = name === 'Color' ? 'context-color:ColorPickerMenu' : `context-${name.toLowerCase()}`;
			return { id, type: 'toolitem', command, text: _VYX(command, map.getDocType()), noLabel: true };
		});
		const ofHost = map.uiManager.contextualButtons.map(describeHostButton);
		this._builder.build(element, cleanOpts([...own, ...ofHost]));
	}

	/** Above the first line, or below the last one where that is at the edge. */
	private _place(): void {
		const { _element: element } = this;
		const [start, end] = [TextSelections.getStartRectangle(), TextSelections.getEndRectangle()];
		if (!start || !end) return;
		const { clientWidth: width, clientHeight: height } = element.parentElement!;
		const { vX, vY } = new SimplePoint(start.x1, start.y1);
		const bottom = new SimplePoint(end.x1, end.y2).vY / app.dpiScale;
		const above = vY / app.dpiScale - element.offsetHeight - GAP;
		const top = above >= 0 ? above : bottom + GAP;
		const left = Math.max(GAP, Math.min(vX / app.dpiScale, width - element.offsetWidth - GAP));
		element.style.translate = `${Math.round(left)}px ${Math.round(top)}px`;
		// The text may have been scrolled away.
		element.classList.toggle('away', bottom < 0 || top > height - element.offsetHeight);
	}
}
