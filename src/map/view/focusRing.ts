/** The areas of the page between which F6 and Shift+F6 take the keyboard, in a ring. */

import { URLPopUpSection } from '../../canvas/sections/URLPopUpSection';
import { app } from '../../core/app';

export interface FocusRegion {
	/** Whether it is there and can take the keyboard. */
	available(): boolean;
	hasFocus(): boolean;
	/** False when it didn't take the keyboard after all. */
	focus(): boolean;
	/** Ends what the region keeps up while it has the keyboard. */
	blur?(): void;
}

const menus: FocusRegion = {
	available: () => document.querySelector('#main-menu a')?.checkVisibility() ?? false,
	hasFocus: () => document.activeElement?.closest('#main-menu') !== null,
	focus() {
		document.getElementById('main-menu')?.focus();
		return menus.hasFocus();
	},
};

/** The ribbon: its tabs, from which the keys lead on. */
export const topBar: FocusRegion = {
	available: () => selectedTab()?.checkVisibility() ?? false,
	hasFocus: () => document.activeElement?.closest('#notebookbar, #notebookbar-tabs') !== null,
	focus() {
		selectedTab()?.focus();
		return topBar.hasFocus();
	},
};

/** Those above the document. What comes by need adds its own. */
export const bars = [menus, topBar];

/** Those beside the document and below it. */
export const panes: FocusRegion[] = [];

function selectedTab(): HTMLElement | null {
	return document.querySelector('#notebookbar-tabs .ui-tab.selected');
}

const rulers: FocusRegion = {
	available: () => document.querySelector('.vexa-ruler')?.checkVisibility() ?? false,
	hasFocus: () => document.activeElement?.closest('.vexa-ruler') !== null,
	focus() {
		document.querySelector<HTMLElement>('.vexa-ruler.horizontal [tabindex]')?.focus();
		return rulers.hasFocus();
	},
};

const documentRegion: FocusRegion = {
	available: () => true,
	hasFocus: () => app.map.hasFocus() && !app.map.tavloInputBarHasFocus(),
	focus() {
		app.map.focusDocument();
		return true;
	},
};

const linkPopUp: FocusRegion = {
	available: () => URLPopUpSection.isOpen(),
	hasFocus: () => isInPopUp(),
	focus() {
		URLPopUpSection.getCurrent()?.focus();
		return isInPopUp();
	},
};

/** Of the selected video or sound. */
const player: FocusRegion = {
	available: () => document.querySelector('.media-player > *') !== null,
	hasFocus: () => document.activeElement?.closest('.media-player') != null,
	focus() {
		document.querySelector<HTMLElement>('.media-player > *')?.focus();
		return player.hasFocus();
	},
};

const notice: FocusRegion = {
	available: () => document.querySelector('.vexa-snackbar button') !== null,
	hasFocus: () => document.activeElement?.closest('.vexa-snackbar') != null,
	focus() {
		document.querySelector<HTMLElement>('.vexa-snackbar button')?.focus();
		return notice.hasFocus();
	},
};

/** The labels at texts in which others write, as far as this user can take one over. */
const lockLabels = lockButtons('shape-lock-label');

/** What another person wants of the text that is being written. */
const lockCallout = lockButtons('shape-lock-callout');

function lockButtons(className: string): FocusRegion {
	const button = () =>
		[...document.querySelectorAll<HTMLElement>(`.${className} button`)].find((each) =>
			each.checkVisibility(),
		);
	const hasFocus = () => document.activeElement?.closest(`.${className}`) != null;
	return {
		available: () => button() !== undefined,
		hasFocus,
		focus() {
			button()?.focus({ preventScroll: true });
			return hasFocus();
		},
	};
}

/** The windows beside which people can work. */
function openWindows(): FocusRegion[] {
	const { jsdialog } = app.map;
	return [...(jsdialog?.dialogs ?? [])].map(([id, { container, nonModal }]) => {
		const hasFocus = () => container.contains(document.activeElement);
		return {
			available: () => nonModal,
			hasFocus,
			focus() {
				jsdialog!.focusWindow(id);
				return hasFocus();
			},
		};
	});
}

/** In the order in which they stand on the page. */
function allRegions(): FocusRegion[] {
	return [
		...bars,
		rulers,
		documentRegion,
		linkPopUp,
		player,
		lockCallout,
		lockLabels,
		...panes,
		...openWindows(),
		notice,
	];
}

function isInPopUp(): boolean {
	return URLPopUpSection.getCurrent()?.getHTMLObject().contains(document.activeElement) ?? false;
}

/** On to the next region that takes the keyboard (1), or back (-1). */
export function focusRegion(direction: 1 | -1, ring = allRegions()): void {
	const available = ring.filter((region) => region.available());
	const count = available.length;
	const current = available.findIndex((region) => region.hasFocus());
	const before = current < 0 && direction < 0 ? count : current;
	for (let step = 1; step <= count; step++) {
		const next = (before + step * direction + count) % count;
		if (next === current) return;
		if (step === 1) available[current]?.blur?.();
		if (available[next].focus()) return;
	}
}
