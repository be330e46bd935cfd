/**
 * What is wrong with one widget. Each check throws a report at the first fault. Those that go on into the widget leave out
 * what has an id: a walk checks that by itself, so that each element is judged once.
 */

import { app } from '../../core/app';
import { FocusableSelector } from '../jsdialog/focus/focusables';
import { GetFormControlTypesInBrowser } from '../jsdialog/focus/names';
import { A11yValidatorException } from './A11yValidatorException';
import * as lookups from './lookups';

const { getDialogTitle, getElementPath, isHtml, isVisible, labelFor, wordsIn } = lookups;

type Check = (type: string, element: HTMLElement) => void;

/**
 * Compared with `tagName`, which is in capitals for HTML elements of an HTML page.
 */
const formControls = GetFormControlTypesInBrowser();
const isFormControl = ({ tagName }: Element) => formControls.has(tagName);

/**
 * Only builds the report; the caller throws or prints it. An image in "b" inside "a" gives "In
 * 'Page' at 'a > b': ...".
 */
export function reportOn(element: Element, fault: string, title = getDialogTitle(element)) {
	return new A11yValidatorException(`In '${title}' at '${getElementPath(element)}': ${fault}`);
}

/**
 * Keeps the checks in a list that `checkWidget` runs in order until one throws, so a widget yields
 * one report at most. A subclass sets `_directlyValidatedElements` around a walk over many
 * widgets; while it is unset, the checks go through all HTML elements below the widget.
 */
export class WidgetChecks {
	checks: readonly Check[] = [];
	/** Those with an id, while a walk goes through them. */
	protected _directlyValidatedElements?: ReadonlySet<Element>;

	readonly getAssociatedLabelElements = lookups.getAssociatedLabelElements;
	readonly hasVisibleAssociatedLabel = lookups.hasVisibleAssociatedLabel;
	readonly hasOwnAccessibleName = lookups.hasOwnAccessibleName;
	readonly groupCaptionIsVisible = lookups.groupCaptionIsVisible;
	readonly findSpatialMatch = lookups.findSpatialMatch;
	readonly getDialogTitle = getDialogTitle;
	readonly getElementPath = getElementPath;
	readonly isVisible = isVisible;

	constructor() {
		this.setupChecks();
	}

	/**
	 * The order decides which fault is reported when a widget has several. The list calls the
	 * checks as bare functions, so they must be bound, or `this._checkWithin` would fail.
	 */
	setupChecks(): void {
		this.checks = [
			this.checkNativeButtonElement,
			this.checkImageAltAttribute,
			this.checkLabelElement,
			this.checkElementHasLabel,
			this.checkAriaControls,
			this.checkFrameOnlyDecorativeImages,
			this.checkNoSpatialReferences,
		].map((check) => check.bind(this));
	}

	/** `type` is how reports name the widget. */
	checkWidget(type: string, element: HTMLElement): void {
		try {
			for (const check of this.checks) check(type, element);
		} catch (failure) {
			// Prints the report here, then throws it on so that the caller can count it. Other
			// errors pass through unprinted.
			if (failure instanceof A11yValidatorException) app.console.error(failure);
			throw failure;
		}
	}

	/**
	 * With no walk under way there is no set, and every HTML child passes.
	 */
	shouldCheckChild(child: Element): child is HTMLElement {
		return isHtml(child) && !this._directlyValidatedElements?.has(child);
	}

	/**
	 * Goes from the element down, parents first. It doesn't enter a child with an id, so what lies
	 * below that child is judged from there. A throw from `check` ends the whole descent.
	 */
	private _checkWithin(element: HTMLElement, check: (element: HTMLElement) => void): void {
		check(element);
		for (const child of element.children) if (this.shouldCheckChild(child)) this._checkWithin(child, check);
	}

	checkNativeButtonElement(type: string, element: HTMLElement): void {
		this._checkWithin(element, (element) => {
			const { tagName } = element;
			// A real button may repeat the role; any other element with exactly this role is
			// reported.
			if (tagName === 'BUTTON' || element.getAttribute('role') !== 'button') return;
			throw reportOn(
				element,
				`widget of type '${type}' has ${tagName} element with role="button". It should use native <button> element instead.`,
			);
		});
	}

	/** The widget that answers for an image. */
	owningWidget(image: Element): Element | undefined {
		// Starts at the parent, so an image with an id of its own still belongs to the widget
		// around it.
		let at = image.parentElement;
		while (at && !this._directlyValidatedElements?.has(at)) at = at.parentElement;
		return at ?? undefined;
	}

	checkImageAltAttribute(type: string, widget: HTMLElement): void {
		// Takes images at any depth, not by `_checkWithin`, so the owner is compared to keep an
		// outer widget from reporting an inner one's image.
		for (const image of widget.querySelectorAll('img')) {
			// An image with no owner, as in content without ids, falls to the widget at hand.
			if ((this.owningWidget(image) ?? widget) !== widget || !isVisible(image)) continue;
			const fault = faultOfImage(image, `image in widget of type '${type}'`);
			if (fault) throw reportOn(image, fault, getDialogTitle(widget));
		}
	}

	checkLabelElement(type: string, element: HTMLElement): void {
		// Judges only the widget itself: a label without an id inside another widget isn't looked
		// at here.
		if (element.tagName !== 'LABEL') return;
		const { id, ownerDocument } = element;
		const name = (element as HTMLLabelElement).htmlFor.trim();
		const start = `label element in widget of type '${type}'`;
		if (!name) {
			// `~=` matches one word of a list, so a label that is only part of a name, as "a" in
			// "a b", counts as used.
			if (ownerDocument.querySelector(`[aria-labelledby~="${CSS.escape(id)}"]`)) return;
			throw reportOn(
				element,
				`${start} is not associated with any element via htmlFor or aria-labelledby. Should this element really be a label? If it just represent static text then try converting it into a <span> element instead.`,
			);
		}
		const target = ownerDocument.getElementById(name);
		if (!target) {
			throw reportOn(
				element,
				`${start} has htmlFor attribute pointing to non-existing element with id '${name}'`,
			);
		}
		if (!isFormControl(target)) {
			throw reportOn(
				element,
				`${start} references non-labelable element <${target.tagName.toLowerCase()}> via htmlFor attribute. Try using aria-labelledby on the referenced element instead.`,
			);
		}
		const labelledBy = target.getAttribute('aria-labelledby');
		const isNamedTwice = labelledBy !== null || target.hasAttribute('aria-label');
		// With only `aria-label` present, the empty list counts as one word and the check goes on.
		// Two or more ids pass, since the label may be just one part of the name, and so does a
		// label that isn't visible.
		if (!isNamedTwice || wordsIn(labelledBy ?? '').length > 1 || !isVisible(element)) return;
		throw reportOn(
			element,
			`${start} is associated with element with id: '${name}' via htmlFor, but that element also has aria-label or aria-labelledby attribute. Should not duplicate labelling.`,
		);
	}

	checkElementHasLabel(type: string, element: HTMLElement): void {
		this._checkWithin(element, (element) => {
			const start = `element in widget of type '${type}'`;
			const labelledBy = element.getAttribute('aria-labelledby');
			// Tests for null, not for blank: a blank attribute goes on to the lookup below and is
			// reported as pointing to id ''.
			if (labelledBy === null) {
				// Only form controls must have a name. `labelFor` goes by id and `for`, so an
				// input that is merely wrapped in a label is still reported.
				if (!isFormControl(element) || labelFor(element) || element.ariaLabel?.trim()) return;
				throw reportOn(
					element,
					`${start} is missing label: it should have either <label>, aria-labelledby or aria-label attribute.`,
				);
			}
			const ids = wordsIn(labelledBy);
			// Every id must exist, even when an earlier one already gives a name.
			for (const id of ids) {
				const label = element.ownerDocument.getElementById(id);
				if (!label) {
					throw reportOn(
						element,
						`${start} has aria-labelledby attribute pointing to non-existing element with id: '${id}'`,
					);
				}
				const target = label.tagName === 'LABEL' ? (label as HTMLLabelElement).htmlFor : '';
				// A doubled name is a fault only if this label is the sole id, is visible and
				// points back here by `for`. `checkLabelElement` sees the same pair from the
				// label's side, so one pair can count as two faults.
				if (ids.length > 1 || !target || target !== element.id || !isVisible(label)) continue;
				throw reportOn(
					element,
					`${start} has aria-labelledby attribute pointing to label element with id: '${id}', but that label also has htmlFor attribute pointing to this element. Should not duplicate labelling.`,
				);
			}
		});
	}

	checkAriaControls(type: string, element: HTMLElement): void {
		this._checkWithin(element, (element) => {
			const id = element.getAttribute('aria-controls') ?? '';
			// A blank attribute passes, as it names nothing.
			if (!id.trim() || element.ownerDocument.getElementById(id)) return;
			throw reportOn(
				element,
				`element is widget of type '${type}' has aria-control attribute but mentioned element does not exist in DOM. Only add this attribute when mentioned element exist in DOM.`,
			);
		});
	}

	checkFrameOnlyDecorativeImages(type: string, element: HTMLElement): void {
		if (!element.matches('.ui-frame-container.ui-fieldset')) return;
		const content = element.querySelector('.ui-expander-content');
		// Without a decorative image in its content, the frame isn't this check's concern.
		if (!content?.querySelector('img.ui-decorative-image')) return;
		// One part that takes focus or input is enough to let the frame pass.
		if (
			[...content.querySelectorAll('*')].some(
				(part) => part.matches(FocusableSelector) || isFormControl(part),
			)
		)
			return;
		throw reportOn(
			element,
			`frame '${type}' contains only decorative images with no accessible content. Remove the frame so its label does not mislead users into expecting meaningful content.`,
		);
	}

	checkNoSpatialReferences(type: string, element: HTMLElement): void {
		this._checkWithin(element, (element) => {
			// Sources are tried in the order `spokenTexts` gives them, and the first match ends
			// the walk. Missing texts give no match, so `text` is set wherever the report uses it.
			for (const [source, text] of spokenTexts(element)) {
				const match = lookups.findSpatialMatch(text);
				if (!match) continue;
				throw reportOn(
					element,
					`widget of type '${type}' has spatial reference '${match}' in ${source} ('${text!.trim()}'). Spatial words like "above"/"below" are useless to screen-reader users; refer to widgets by name instead.`,
				);
			}
		});
	}
}

/**
 * Gives the first fault that applies, or undefined for a good image. A missing `alt` is always a
 * fault; an empty one is right only if the image isn't a tab stop and is either marked decorative
 * or has a named parent.
 */
function faultOfImage(image: HTMLImageElement, start: string): string | undefined {
	const alt = image.getAttribute('alt');
	if (alt === null) return `${start} is missing alt attribute`;
	const parent = image.parentElement!;
	const text = parent.querySelector('span:is(.vyxlabel, .ui-iconview-entry-title)');
	// The parent counts as named by an ARIA attribute, by a label that points to it, or by a
	// caption text inside it.
	const isNamed =
		parent.matches('[aria-label], [aria-labelledby]') || labelFor(parent) || text?.textContent.trim();
	const isStop = image.tabIndex === 0;
	// Comes before the decorative test, so that class doesn't excuse an image that takes focus.
	if (!alt && isStop) {
		return `focusable ${start} has empty alt attribute (screen readers need alt text for focusable images) or make it decorative by removing tabIndex`;
	}
	if (!alt && !isNamed && !image.classList.contains('ui-decorative-image')) {
		return `${start} has empty alt attribute but parent element lacks label`;
	}
	// A tab stop may have both texts, since it is announced by itself.
	if (alt && isNamed && !isStop) {
		return `${start} has non-empty alt attribute but parent element also has label (should not duplicate)`;
	}
}

/** What screen readers say of an element beside its name, each with where it stands. */
function spokenTexts(element: HTMLElement): [source: string, text?: string | null][] {
	// An id that leads nowhere gives undefined as its text and is passed over later.
	const described = wordsIn(element.getAttribute('aria-describedby') ?? '').map(
		(id) => [`aria-describedby="${id}"`, element.ownerDocument.getElementById(id)?.textContent] as const,
	);
	return [
		['aria-label', element.getAttribute('aria-label')],
		['aria-description', element.getAttribute('aria-description')],
		['alt', element.tagName === 'IMG' ? element.getAttribute('alt') : null],
		...described.map(([source, text]): [string, string | undefined] => [source, text]),
	];
}
