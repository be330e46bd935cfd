/** The panel with the developer's tools, over the document. `DebugManager` opens it, and what the tools do is theirs. */

import { app } from '../../../core/app';
import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { type FocusRegion, panes } from '../../../map/view/focusRing';
import type { DebugManager } from '../DebugManager';
import { dumpServerLoadTimings } from '../measurements/loadTimings';
import { catalogue } from '../tools/catalogue';
import { mayLogKey } from '../tools/keyLog';
import type { DebugAction, DebugTool } from './tool';
import './debugPanel.css';

/** The about dialog has them for who looks for a fault. */
const SERVER_LINES = ['wopi-host-id-cloned', 'served-by-cloned'];
/** Of the ribbon, for who builds dialogs. */
const VALIDATORS = ['validatesidebara11y', 'validatedialogsa11y'];

/**
 * The checkboxes hold which tools are on. Whoever changes one from code must call `onAdd` or
 * `onRemove` as well, since only a user's change fires the event that does it.
 */
export class DebugPanel {
	private readonly element: HTMLElement;
	/**
	 * In the order of the catalogue. A tool has to come after the one it depends on, because
	 * `makeTool` looks for the owner among those already listed.
	 */
	private readonly entries: { tool: DebugTool; checkbox: HTMLInputElement }[] = [];

	/** For F6. */
	private readonly region: FocusRegion = {
		available: () => this.element.isConnected,
		hasFocus: () => this.element.contains(document.activeElement),
		// Says whether the focus has really arrived, and needs at least one tool in the list.
		focus: () => {
			this.entries[0].checkbox.focus();
			return this.region.hasFocus();
		},
	};

	constructor(private readonly debug: DebugManager) {
		this.element = (
			<section id="debug-panel" aria-label={_('Debug Tools')} onKeyDown={(event) => this.onKey(event)}>
				<div class="debug-panel-header">{_('Debug Tools')}</div>
				<div class="debug-panel-hint">{_('Ctrl+Shift+Alt+D to exit')}</div>
			</section>
		);
		document.getElementById('document-container')?.append(this.element);
		// Tools that start on are added during this loop, while `debug.panel` is not set yet:
		// `DebugManager` assigns it only when the constructor has returned.
		for (const [category, entries] of catalogue(debug)) this.addGroup(category, entries);
		panes.push(this.region);
		this.showWhatGoesWithIt(true);
	}

	close(): void {
		// `DebugManager.toggle()` tells by this field whether the panel is open, so it has to be
		// empty from here on.
		this.debug.panel = undefined;
		// Asked before the element goes, since a removed element can no longer hold the focus.
		const hadFocus = this.region.hasFocus();
		panes.splice(panes.indexOf(this.region), 1);
		// The checkbox is read when its turn comes: a dependent tool that has been unchecked
		// meanwhile by `setDependentToolsEnabled` is not removed a second time.
		for (const { tool, checkbox } of this.entries) {
			if (checkbox.checked && !tool.keepOnClose) tool.onRemove?.();
		}
		this.element.remove();
		this.showWhatGoesWithIt(false);
		if (hadFocus) app.map.focus();
	}

	private showWhatGoesWithIt(isOpen: boolean): void {
		for (const id of SERVER_LINES) {
			const line = document.getElementById(id);
			if (line) line.hidden = !isOpen;
		}
		const { notebookbar } = app.map.uiManager;
		// Does nothing where there is no notebookbar.
		for (const id of VALIDATORS) notebookbar?.[isOpen ? 'showItem' : 'hideItem'](id);
		app.sectionContainer.requestReDraw();
	}

	// --- The tools

	switchToolOn(name: string): void {
		// An unknown name is ignored, and so is a tool that is already on, which keeps `onAdd`
		// from running twice.
		const entry = this.entries.find(({ tool }) => tool.name === name);
		if (!entry || entry.checkbox.checked) return;
		entry.checkbox.checked = true;
		entry.tool.onAdd();
	}

	/** Those that depend on a tool go off with it, before it does. */
	setDependentToolsEnabled(name: string, areEnabled: boolean): void {
		// Enabling only frees the checkboxes: what went off with its owner stays off until
		// somebody checks it again.
		for (const { tool, checkbox } of this.entries) {
			if (tool.dependsOn !== name) continue;
			if (!areEnabled && checkbox.checked) {
				checkbox.checked = false;
				tool.onRemove?.();
			}
			checkbox.disabled = !areEnabled;
		}
	}

	// --- What it hears from elsewhere

	dumpServerLoadTimings(): void {
		dumpServerLoadTimings(this.debug);
	}

	/** The document is about to handle a key. */
	onDocumentKey(event: KeyboardEvent): void {
		const { logKeyboardEvents, tileInvalidations, eventDelayWatch } = this.debug;
		if (logKeyboardEvents && mayLogKey(event)) {
			app.console.log('keyboard handler:', event.type, event.key, event.charCode, event);
		}
		// Only the press counts. With the release as well, one key would leave two times waiting
		// for an answer.
		if (event.type === 'keydown') tileInvalidations?.keyPressed();
		eventDelayWatch?.timeEventDelay();
	}

	private addGroup(category: string, entries: (DebugTool | DebugAction)[]): void {
		const group = (
			<fieldset class="debug-panel-group" data-category={category}>
				<legend>{category}</legend>
			</fieldset>
		);
		this.element.append(group);
		// The presence of `onClick` tells an action, which gets a button, from a tool, which gets
		// a checkbox.
		for (const entry of entries)
			group.append('onClick' in entry ? this.makeButton(entry) : this.makeTool(entry));
	}

	private makeButton({ name, onClick }: DebugAction): HTMLElement {
		return (
			<button
				type="button"
				class="debug-panel-action"
				onClick={() => {
					onClick();
					writeOn();
				}}
			>
				{name}
			</button>
		);
	}

	private makeTool(tool: DebugTool): HTMLElement {
		const { name, dependsOn, input, startsOn = false } = tool;
		// Undefined for a tool that depends on nothing, and then the checkbox is enabled.
		// Otherwise it is enabled only if the owner is on already.
		const owner = this.entries.find((entry) => entry.tool.name === dependsOn);
		const checkbox = (
			<input
				type="checkbox"
				checked={startsOn}
				disabled={dependsOn !== undefined && !owner?.checkbox.checked}
				onChange={() => {
					// When the change event comes, the checkbox already has its new state.
					if (checkbox.checked) tool.onAdd();
					else tool.onRemove?.();
					writeOn();
				}}
			/>
		) as HTMLInputElement;
		const number = input && [makeNumberField(name, input), ` ${input.unit}`];
		const label = h('label', { class: dependsOn && 'debug-panel-subtool' }, checkbox, name, number);
		this.entries.push({ tool, checkbox });
		// Setting `checked` in the markup fires no change event, so the tool is added by hand.
		if (startsOn) tool.onAdd();
		return label;
	}

	/** The document hears nothing of the keys that are pressed here. */
	private onKey(event: KeyboardEvent): void {
		const { key, code, ctrlKey, shiftKey, altKey } = event;
		// Escape leaves the panel open and only gives the focus back. The shortcut goes by `code`,
		// the physical key, because Alt and the keyboard layout can change what `key` holds.
		if (key === 'Escape') app.map.focus();
		else if (code === 'KeyD' && ctrlKey && shiftKey && altKey) void this.debug.toggle();
		else return;
		event.preventDefault();
		event.stopPropagation();
	}
}

/** Who has pressed something with the mouse goes on in the document, and with the keyboard in the panel. */
function writeOn(): void {
	// Browsers match `:focus-visible` on a button or checkbox reached by keyboard, but as a rule
	// not on one that was clicked.
	if (!document.activeElement?.matches(':focus-visible')) app.map.focus();
}

function makeNumberField(
	name: string,
	{ value, min, onChange }: NonNullable<DebugTool['input']>,
): HTMLElement {
	const field = (
		<input
			type="number"
			class="debug-panel-number"
			aria-label={name}
			min={String(min)}
			value={String(value)}
			onChange={() => {
				const number = Number.parseInt(field.value, 10);
				// An empty field parses to NaN, which fails the comparison and so becomes `min`.
				// With a `min` of 10, 5 becomes 10 and 12.7 becomes 12. The field is rewritten to
				// show what the tool is really given.
				const accepted = number >= min ? number : min;
				field.value = String(accepted);
				onChange(accepted);
			}}
		/>
	) as HTMLInputElement;
	return field;
}
