/** Changes to widgets that stand already: a new description of one, and short orders such as "disable". */

import { app } from '../../../core/app';
import { elementIdOf, isShown, type WidgetAction, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { FindFocusableWithin } from '../focus/focusables';
import { isBorrowed } from './borrowedElements';
import { setDisabled } from './enabledState';
import { takeEntryPicture } from './entryPictures';
import type { JSDialogBuilder } from './JSDialogBuilder';
import { keepTyping } from './typedText';
import type { WidgetElement } from './widgetTypes';

/** Elements that people, or their widgets, have scrolled. */
const hasScrolled = new WeakSet<EventTarget>();
document.addEventListener('scroll', ({ target }) => target && hasScrolled.add(target), {
	capture: true,
	passive: true,
});

export const widgetUpdates = {
	/** In a layouting task the widget with that id shows what is new, or another one takes its place. */
	updateWidget(this: JSDialogBuilder, container: HTMLElement, data: WidgetJSON): void {
		this._queueChange(() => this._replaceWidget(container, data));
	},

	_queueChange(this: JSDialogBuilder, change: () => void): void {
		this._waitingChanges++;
		app.layoutingService.appendLayoutingTask(() => {
			this._waitingChanges--;
			// The window, or the bar, may have gone meanwhile.
			if (!this.signal.aborted) change();
		});
	},

	_replaceWidget(this: JSDialogBuilder, container: HTMLElement, data: WidgetJSON): void {
		const old: WidgetElement | undefined = data.id ? this._findElement(container, data.id) : undefined;
		if (!old || isBorrowed(old)) {
			app.console.warn(`Nothing to update with the id "${data.id}"`);
			return;
		}
		if (old.onEditEngineUpdate) {
			old.onEditEngineUpdate(data);
			return;
		}
		if (old.update?.(data)) {
			old.classList.toggle('hidden', !isShown(data) || data.hidden === true);
			setEnabled(old, data.enabled !== false);
			return;
		}
		// What nobody has touched shows what is new.
		const typed = new Map(
			Array.from(old.querySelectorAll<HTMLInputElement>('[data-keep-value-on-rebuild]'))
				.filter(({ value, defaultValue }) => value !== defaultValue)
				.map(({ id, value }) => [id, value]),
		);
		// Some windows have a document of their own.
		const { activeElement } = old.ownerDocument;
		const focused = old.contains(activeElement) ? activeElement!.id : undefined;
		// Asking the others would style or lay out the whole window for each of the updates that come together.
		const mayHaveScrolled = hasScrolled.has(old) || old.ownerDocument !== document;
		const scrolled = mayHaveScrolled && { top: old.scrollTop, left: old.scrollLeft };

		const scratch = document.createElement('div');
		this._replaced = old;
		this.build(scratch, [data]);
		this._replaced = undefined;
		const fresh = scratch.firstElementChild as HTMLElement | null;
		if (!fresh) return;
		old.after(fresh);
		const goOnTyping = focused && keepTyping(activeElement!);
		this._endWidget(old);
		old.remove();
		if (scrolled) {
			fresh.scrollTo(scrolled);
			hasScrolled.add(fresh);
		}
		for (const [id, value] of typed) {
			const field = this._findElement(fresh, id) as HTMLInputElement | undefined;
			if (field) field.value = value;
		}
		if (focused !== undefined) {
			const target = focused ? this._findElement(fresh.parentElement!, focused) : undefined;
			(target ?? FindFocusableWithin(fresh, 'next'))?.focus({ preventScroll: true });
			if (target && goOnTyping) goOnTyping(target);
		}
	},

	/** For handlers that go on where people were: the widget that this one will replace, still on the page. */
	_findReplaced(this: JSDialogBuilder, { id }: WidgetJSON): HTMLElement | undefined {
		if (!id || !this._replaced) return undefined;
		return this._replaced.id === elementIdOf(id) ? this._replaced : this._findElement(this._replaced, id);
	},

	/** An order that came behind an update is for the new widget: it waits its turn. */
	executeAction(this: JSDialogBuilder, container: HTMLElement, action: WidgetAction): void {
		if (this._waitingChanges) this._queueChange(() => this._obey(container, action));
		else this._obey(container, action);
	},

	_obey(this: JSDialogBuilder, container: HTMLElement, action: WidgetAction): void {
		const target = this._findElement(container, action.control_id) as WidgetElement | undefined;
		// Its list may have gone while the engine drew.
		if (action.action_type === 'entrypicture') {
			takeEntryPicture(this, action, target);
			return;
		}
		if (!target) {
			app.console.warn(`No widget "${action.control_id}" for "${action.action_type}"`);
			return;
		}
		switch (action.action_type) {
			case 'show':
			case 'hide':
				target.classList.toggle('hidden', action.action_type === 'hide');
				break;
			case 'enable':
			case 'disable':
				setEnabled(target, action.action_type === 'enable');
				break;
			case 'select':
				target.onSelect?.(Number(action.position ?? action.data?.position));
				break;
			case 'setText':
				target.onSetText?.(action.text ?? '');
				break;
			case 'grab_focus':
				if (target.onFocus) target.onFocus();
				else FindFocusableWithin(target, 'next')?.focus();
				break;
			case 'reedit_cell':
				target.onReeditCell?.(Number(action.row), Number(action.col));
				break;
			default:
				app.console.warn(`Unknown action for "${elementIdOf(action.control_id)}": ${action.action_type}`);
		}
	},
};

/** The controls inside follow. */
function setEnabled(widget: HTMLElement, enabled: boolean): void {
	if (enabled) setDisabled(widget, false);
	else if (!widget.hasAttribute('disabled')) widget.setAttribute('disabled', 'true');
}
