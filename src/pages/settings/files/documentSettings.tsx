/** How documents behave: what their grid does, and what is printed of them. */

import { _ } from '../../../core/translate';
import { h } from '../../../dom/markup';
import { checkbox, createFieldset, note } from '../fields';
import type { SharedSettingsPage } from '../SharedSettingsPage';
import type { SettingsSection } from '../sections';
import { createButton } from './fileSection';
import { readOwnFile, writeOwnFile } from './ownFiles';

/**
 * Two levels: the outer key names a fieldset, the inner one a checkbox in it.
 */
type Settings = Record<string, Record<string, boolean>>;

const FILE = 'documentsettings.json';

/**
 * Builds a new object on every call. parseSettings and the checkboxes write into what they get, so
 * a shared constant would lose its defaults after the first change.
 */
const usual = (): Settings => ({
	'Grid-Options': { Display: false, Snap: false, SynchronizeAxes: true },
	'Print-Content': {
		...{ Images: true, Controls: true, Background: true, HiddenText: false, Placeholders: false },
		...{ Drawing: true, Presentation: true, Notes: false, Handouts: false, Outline: false },
	},
	'Print-Page': {
		...{ LeftPages: true, RightPages: true, EmptyPages: true, HiddenPages: true },
		...{ Brochure: false, BrochureRightToLeft: false },
		...{ Booklet: false, BookletFront: true, BookletBack: true, HandoutHorizontal: true },
		...{ FitToPage: false, TilePages: false, FromPrinterSetup: false, AllSheets: false, ForceBreaks: true },
	},
	'Print-Quality': { Black: false, Date: false, Time: false, PageName: false },
	Panels: { Navigator: false, StyleList: false, CustomAnimation: false },
});

/** By the names of fieldsets and settings. */
const settingLabels: Record<string, string | undefined> = {
	'Grid-Options': _('Grid'),
	'Print-Content': _('Content'),
	'Print-Page': _('Page'),
	'Print-Quality': _('Print'),
	Panels: _('Display'),
	Display: _('Show Grid'),
	Snap: _('Snap to grid'),
	SynchronizeAxes: _('Synchronize axes'),
	Images: _('Images'),
	Controls: _('Controls'),
	Background: _('Background'),
	HiddenText: _('Hidden text'),
	Placeholders: _('Placeholders'),
	Drawing: _('Drawing'),
	Presentation: _('Presentation'),
	Notes: _('Notes'),
	Handouts: _('Handouts'),
	Outline: _('Outline'),
	LeftPages: _('Left pages'),
	RightPages: _('Right pages'),
	EmptyPages: _('Empty Pages'),
	HiddenPages: _('Hidden pages'),
	Brochure: _('Brochure'),
	BrochureRightToLeft: _('Brochure Right to Left'),
	Booklet: _('Booklet'),
	BookletFront: _('Booklet front'),
	BookletBack: _('Booklet back'),
	HandoutHorizontal: _('Handout horizontal'),
	FitToPage: _('Fit to page'),
	TilePages: _('Tile pages'),
	FromPrinterSetup: _('From printer setup'),
	AllSheets: _('All Sheets'),
	ForceBreaks: _('Force Breaks'),
	Black: _('Print Black'),
	Date: _('Date'),
	Time: _('Time'),
	PageName: _('Page name'),
	Navigator: _('Navigator'),
	StyleList: _('Style List'),
	CustomAnimation: _('Custom Animation'),
};

/**
 * What save writes. Loading, uploading and resetting put another object in its place, while a
 * checkbox changes the present one from within. Both variables belong to the module, so they
 * outlive a single make.
 */
let settings = usual();
let hasChanged = false;

export const documentSettingsSection: SettingsSection = {
	id: 'document-settings',
	title: _('Document Settings'),
	async make(page) {
		// Has to be loaded before the first show, which builds the checkboxes from it.
		settings = await load(page);
		const groups = (<div />) as HTMLElement;
		// The checkboxes write into the objects they were built from. Whoever replaces `settings`
		// must call this afterwards, or the boxes on the page would go on changing an object that
		// save no longer sees.
		const show = () => groups.replaceChildren(...Object.entries(settings).map(makeGroup));
		const reset = () => {
			// Nothing reaches the server here: the defaults are shown and marked as changed, and
			// the next save writes them.
			settings = usual();
			hasChanged = true;
			show();
		};
		show();
		return (
			<div>
				{note(_('Adjust how zidevo documents behave.'))}
				{scopeNote}
				{groups}
				{uploadButton(show)}
				{createButton('document-settings-reset', _('Reset to default Document settings'), reset)}
			</div>
		);
	},
	async save({ server, saved }) {
		// Looking at the settings writes no file, so one comes into being only after a checkbox,
		// an upload or a reset.
		if (!hasChanged) return;
		await writeOwnFile(server, FILE, settings);
		// Stands behind the write on purpose: if that fails, the flag stays set and the next save
		// tries again.
		hasChanged = false;
		saved.documentSettings = true;
	},
};

/** Takes over what another form of these settings has written, until everything is saved. */
function uploadButton(show: () => void): HTMLElement {
	const input = (<input type="file" id="document-settings-input" accept=".xcu" hidden />) as HTMLInputElement;
	const alert = (<p role="alert" />) as HTMLElement;
	// The file is read in the browser and goes no further than `settings`. With no file chosen the
	// text is '', which parseSettings turns down like any other unreadable text.
	input.addEventListener('change', async () => {
		const read = parseSettings((await input.files?.[0]?.text()) ?? '');
		// Without this, choosing the same file a second time would raise no change event, for
		// example after correcting it on disk.
		input.value = '';
		alert.textContent = read ? '' : _('Something went wrong while uploading the file. Please try again.');
		// A file that is turned down leaves the present settings and the changed flag as they
		// were.
		if (!read) return;
		settings = read;
		hasChanged = true;
		show();
	});
	return (
		<div>
			{input}
			{createButton('document-settings-button', _('Upload Xcu'), () => input.click())}
			{alert}
		</div>
	) as HTMLElement;
}

/** Nothing for a file without any of these settings. What it doesn't name is as usual. */
export function parseSettings(text: string): Settings | undefined {
	let file: unknown;
	try {
		file = JSON.parse(text);
	} catch {
		return undefined;
	}
	let isKnown = false;
	// Starts from the defaults and overwrites what the file gives. The loops run over the names of
	// the defaults, so unknown groups and names in the file are never looked at.
	const read = usual();
	for (const [group, values] of Object.entries(read)) {
		// JSON may also be null, a number or a list. The question marks turn a missing group into
		// undefined, and then each name in it is skipped.
		const given = (file as Partial<Settings> | null)?.[group];
		for (const name of Object.keys(values)) {
			// Takes real booleans alone: "no", 1 or null leave the default in place.
			if (typeof given?.[name] !== 'boolean') continue;
			values[name] = given[name];
			// Counts a setting that was given, even if it equals the default:
			// {"Panels":{"Navigator":false}} is accepted, {} is not.
			isKnown = true;
		}
	}
	return isKnown ? read : undefined;
}

function makeGroup([group, values]: [group: string, values: Record<string, boolean>]): HTMLElement {
	const boxes = Object.entries(values).map(([name, isOn]) =>
		checkbox(`${group}-${name}`, settingLabels[name] ?? name, isOn, (on) => {
			// `values` is a part of `settings` itself, not a copy, so this is all that save needs
			// to see the change.
			values[name] = on;
			hasChanged = true;
		}),
	);
	// A group without a label falls back to its own name. The name also goes along unlabelled, as
	// createFieldset picks a class by its start.
	return createFieldset(settingLabels[group] ?? group, group, ...boxes);
}

async function load(page: SharedSettingsPage): Promise<Settings> {
	const stored = await readOwnFile<Settings>(page, FILE);
	// Merges group by group, since spreading the stored file over the defaults as a whole would
	// replace entire groups. A stored {"Panels":{"Navigator":true}} keeps StyleList and
	// CustomAnimation at false. Spreading a group that isn't stored adds nothing.
	const groups = Object.entries(usual()).map(([group, values]) => [group, { ...values, ...stored[group] }]);
	return Object.fromEntries(groups);
}

// --- Where a change takes effect

const scopeNote = (<p class="note" role="status" />) as HTMLElement;

/** Both may be false. Then the document has other settings anyway. */
export function showScope(hasOwnSettings: boolean, isLive: boolean): void {
	// The first case wins whatever `isLive` says. The text is empty when the document has its own
	// settings and is live, as there is nothing to explain then.
	scopeNote.textContent = !hasOwnSettings
		? _(
				'This document is using the document settings it was opened with. What you change here applies to the next document you open.',
			)
		: isLive
			? ''
			: _(
					'This document is open in more than one window, so what you change here applies to the next document you open rather than this one.',
				);
}
