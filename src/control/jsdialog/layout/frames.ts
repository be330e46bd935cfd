/** Widgets under a caption, and an expander that folds them away. */

import type { TreeViewJSON } from '../../../protocol/dialogs/trees';
import { elementIdOf, isShown, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from '../builder/JSDialogBuilder';
import { widget } from '../builder/widgetTable';
import type { JSDialogCallback } from '../builder/widgetTypes';
import { FocusableSelector } from '../focus/focusables';
import { GetFormControlTypesInEngine } from '../focus/names';
import { TreeViewHasSearchField } from '../tree/description';
import { container } from './containers';
import './frames.css';

export interface ExpanderJSON extends WidgetJSON {
	expanded?: boolean;
	/** Beside the header: a count, or what is set inside. */
	secondaryText?: string;
}

/**
 * With fewer than two children there is no caption to set apart, so the parent is treated as a
 * plain container. Otherwise the frame builds its children itself: the caption becomes a label,
 * and the rest goes into a content part.
 */
export function frame(parent: HTMLElement, data: WidgetJSON, builder: JSDialogBuilder): boolean {
	const children = data.children ?? [];
	if (children.length < 2) return container(parent, data, builder);
	const captions = captionsOf(children[0]);
	const content = captions ? children.slice(1) : children;
	const { cssClass } = builder.options;
	const id = elementIdOf(data.id ?? '');
	// A fieldset takes both a caption and at least two fields. A caption over a grid with one edit
	// gives a div, over a grid with two edits a fieldset with a legend.
	const isFieldset = captions !== undefined && countFields(content) > 1;

	const element = builder._createIdentifiable(
		isFieldset ? 'fieldset' : 'div',
		`ui-frame-container ${cssClass}`,
		parent,
		data,
	);
	if (!captions) {
		const inner = part('div', `ui-frame ${cssClass}`, element);
		inner.id = `${id}-frame`;
	}
	let name: { id: string; text: string } | undefined;
	for (const caption of captions ?? []) {
		element.classList.add('ui-fieldset');
		const classes = `ui-frame-label ui-legend ${cssClass}`;
		const label = builder._createIdentifiable(isFieldset ? 'legend' : 'div', classes, element, caption);
		label.textContent = builder._cleanText(caption.text);
		builder.postProcess(element, caption);
		// The last caption that is shown gives the name. When all of them are hidden, name stays
		// undefined and nothing is named after them.
		if (isShown(caption)) name = { id: label.id, text: label.textContent };
	}
	const inside = part('div', `ui-expander-content ${cssClass} expanded`, element);
	inside.id = `${id}-content`;
	builder.build(inside, content);
	// Has to come after the build, because it looks for lists and focusable elements in the
	// finished content. A fieldset is named by its legend and is left alone.
	if (captions && !isFieldset) nameGroup(element, inside, name);
	return false;
}

/** The first child is the caption when it is a text, or holds nothing but texts. */
function captionsOf(first: WidgetJSON): WidgetJSON[] | undefined {
	if (first.type === 'fixedtext') return [first];
	// A first child with an empty list of children passes as well, since every holds for an empty
	// list: there are then captions, but no label and no name.
	return first.children?.every(({ type }) => type === 'fixedtext') ? first.children : undefined;
}

/** A group of one field needs no fieldset. Two are enough to know. */
function countFields(content: WidgetJSON[]): number {
	const types = GetFormControlTypesInEngine();
	let found = 0;
	const search = (data: WidgetJSON) => {
		for (const child of data.children ?? []) {
			// Ends the outer calls too once two are found, so the result is 0, 1 or 2.
			if (found > 1) return;
			const isField =
				types.has(child.type) ||
				(child.type === 'treelistbox' && TreeViewHasSearchField(child as TreeViewJSON));
			// What is inside a field isn't searched, so a field made of several parts counts once.
			if (isField) found++;
			else search(child);
		}
	};
	content.forEach(search);
	return found;
}

/** The caption names the one list that it stands over, else the whole group. */
function nameGroup(element: HTMLElement, content: HTMLElement, name?: { id: string; text: string }): void {
	const groups = content.querySelectorAll('[role="radiogroup"], [role="listbox"]');
	const [group] = groups;
	// A single list that has no name yet takes the caption's text. With several lists, a list
	// already named or no caption shown, the whole frame becomes a group, but only if something in
	// it can take the focus. A frame over mere text gets no role.
	if (name && groups.length === 1 && !group.hasAttribute('aria-labelledby') && !group.ariaLabel) {
		// By text: other panels have captions of the same id.
		group.ariaLabel = name.text;
	} else if (content.querySelector(FocusableSelector)) {
		element.role = 'group';
		if (name) element.setAttribute('aria-labelledby', name.id);
	}
}

/**
 * The first child only lends its text to the header button and isn't built. The others are built
 * into the folding part even while it is closed. A caller that passes its own callback hears of
 * the toggling in place of the builder.
 */
export function expander(
	parent: HTMLElement,
	data: ExpanderJSON,
	builder: JSDialogBuilder,
	callback: JSDialogCallback = builder.callback,
): boolean {
	const [header, ...content] = data.children ?? [];
	const { cssClass } = builder.options;
	const element = builder._createIdentifiable('div', `ui-expander-container ${cssClass}`, parent, data);
	const bar = part('div', `ui-expander ${cssClass}`, element);
	const button = part('button', `ui-expander-label ${cssClass}`, bar);
	button.type = 'button';
	button.id = `${element.id}-expander`;
	button.textContent = builder._cleanText(header?.text);
	if (data.secondaryText) {
		part('span', 'ui-expander-secondary-text', button).textContent = builder._cleanText(data.secondaryText);
	}
	const inside = part('div', `ui-expander-content ${cssClass}`, element);
	inside.id = `${element.id}-content`;
	button.setAttribute('aria-controls', inside.id);
	// The expanded class is the state that the click handler reads back. ariaExpanded is written
	// along with it, so that what is seen and what is announced agree.
	const fold = (open: boolean) => {
		inside.classList.toggle('expanded', open);
		button.ariaExpanded = String(open);
	};
	fold(data.expanded === true);
	builder._preventDocumentLosingFocusOnClick(bar);
	button.addEventListener('click', () => {
		// What folds away can't keep the focus.
		if (inside.contains(document.activeElement)) button.focus();
		// Goes by the class and not by data.expanded, which keeps its first value. The callback is
		// told of a toggle after the fact, without the new state.
		fold(!inside.classList.contains('expanded'));
		callback('expander', 'toggle', data, undefined, builder);
	});
	builder.build(inside, content);
	return false;
}

/** An element with these classes, at the end of another one. */
export function part<Tag extends keyof HTMLElementTagNameMap>(
	tag: Tag,
	classes: string,
	parent: HTMLElement,
): HTMLElementTagNameMap[Tag] {
	const element = document.createElement(tag);
	// Callers join class lists whose last entry may be empty, such as a direction, and that leaves
	// a blank at the end.
	element.className = classes.trim();
	parent.append(element);
	return element;
}

export const frameWidgets = [widget('frame', frame), widget('expander', expander)];
