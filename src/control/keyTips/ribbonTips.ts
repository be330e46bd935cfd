/** Which letters reach what in the ribbon and around it, as it is on the screen at that moment. */

import { app } from '../../core/app';
import { elementIdOf, type KeyTip, type WidgetJSON } from '../../protocol/dialogs/widgets';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import type { OverflowGroupElement, OverflowGroupJSON } from '../notebookbar/overflowGroup';
import type { Tip } from './KeyTipBoxes';

/** Where the host page has its buttons, beside some of our own. */
const hostPlaces = [
	'save',
	'userListHeader',
	'shortcutstoolbox',
	'closebuttonwrapper',
	'navigator-floating-icon',
	'viewModeDropdownButton',
];

const drawingTips: [id: string, letters: string][] = [
	['masterslide-input', 'KS'],
	['LinesArrows', 'KL'],
	['Curves', 'KC'],
	['Connectors', 'KN'],
	['BasicShapes', 'KA'],
	['SymbolShapes', 'KY'],
	['BlockArrows', 'KW'],
	['Flowcharts', 'KH'],
	['Callouts', 'KT'],
	['Stars', 'KR'],
	['3DObjects', 'KD'],
];
const slideTips: typeof drawingTips = [
	['paperformat-input', 'KF'],
	['fillstyle-input', 'KB'],
	['orientation-input', 'KO'],
];
const sidebarTips = new Map<string | undefined, typeof drawingTips>([
	['presentation', [...slideTips, ...drawingTips]],
	['drawing', [...slideTips, ['marginLB-input', 'KM'], ...drawingTips]],
	[
		'text',
		[
			['papersize-input', 'KF'],
			['paperorientation-input', 'KO'],
			['marginLB-input', 'KM'],
		],
	],
]);

/** The tabs, and what is there whichever of them is open. */
export function getTopTips(ribbon: NotebookbarBase): Tip[] {
	const tabs = ribbon
		.getTabs()
		.map(({ id, accessibility }) => ({ ...tipOf(id, accessibility), opensTab: true }));
	const tools = ribbon
		.getDefaultToolItems()
		.map(({ id = '', accessibility }) => tipOf(`${id}-button`, accessibility));
	const sidebar = document.getElementById('sidebar-dock-wrapper');
	const widgets = (sidebarTips.get(app.map.getDocType()) ?? [])
		.filter(([id]) => sidebar?.querySelector(`#${CSS.escape(id)}`))
		.map(([id, combination]) => ({ id, combination, focusBack: false, focusOnly: true }));
	const tips = withLetters([...tabs, ...tools, ...buttonsWithKeys(hostPlaces), ...widgets]);
	return [...new Map(tips.toReversed().map((tip) => [tip.id, tip])).values()].toReversed();
}

/** Buttons that have an access key of their own. */
export function buttonsWithKeys(places: string[]): Tip[] {
	return places
		.flatMap((id) => [...(document.getElementById(id)?.querySelectorAll('button') ?? [])])
		.filter(({ id, accessKey }) => id && accessKey)
		.map(({ id, accessKey }) => ({ id, combination: accessKey, focusBack: true }));
}

/** What is reached by letters among these widgets. A group that has folded stands for all in it. */
export function getTipsOf(widgets: WidgetJSON[]): Tip[] {
	return withLetters(widgets.flatMap(tipsOf));
}

function tipsOf(widget: WidgetJSON): Tip[] {
	const { id: name, command = '', accessibility, children = [] } = widget;
	const id = elementIdOf(name ?? command.replace('.vyx:', ''));
	const group = document.getElementById(id) as OverflowGroupElement | null;
	if (widget.type === 'overflowgroup' && group) {
		const letters = accessibility ?? children[0]?.accessibility;
		if (group.isCollapsed?.()) return [tipOf(`overflow-button-${id}`, letters)];
		const { more } = widget as OverflowGroupJSON;
		return [...children.flatMap(tipsOf), tipOf(`${id}-more-button`, more?.accessibility)];
	}
	if (!accessibility) return children.flatMap(tipsOf);
	const parts = ['-button', '-input'].map((part) => id + part);
	if (widget.type === 'iconviewlist') parts.unshift(`${id}-expand-button`);
	const target = parts.find((part) => document.getElementById(part));
	if (group || !command) return [tipOf(target ?? id, accessibility)];
	// The engine builds some by itself, and names them by their command.
	const model = CSS.escape(command.replace('.vyx:', ''));
	return Array.from(document.querySelectorAll(`#notebookbar [modelid="${model}"]`), (element) =>
		tipOf(`${element.id}-button`, accessibility),
	);
}

function tipOf(id: string, accessibility: KeyTip = {}): Tip {
	return { id, focusBack: accessibility.focusBack ?? false, combination: lettersOf(accessibility) };
}

/** In the language of the page, where there are others for it. */
export function lettersOf(accessibility: KeyTip): string {
	const own = accessibility[getLanguage() ?? ''];
	return typeof own === 'string' && own ? own : (accessibility.combination ?? '');
}

function withLetters(tips: Tip[]): Tip[] {
	return tips.filter(({ combination }) => combination);
}

/** "de" has letters of its own; "de-DE" would be another. */
export function getLanguage(): string | undefined {
	return app.UI.language.fromURL || undefined;
}
