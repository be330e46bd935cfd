/** What is wrong with the open tab of the ribbon as a whole: most of it keeps people from its buttons who go there by letters. */

import { app } from '../../core/app';
import type { KeyTip, WidgetJSON } from '../../protocol/dialogs/widgets';
import type { NotebookbarBase } from '../notebookbar/NotebookbarBase';
import { print } from './containerChecks';

/** A button, and the letters that lead there. */
interface ShortcutItem {
	/**
	 * "unknown" if the node has no id.
	 */
	id: string;
	/**
	 * In the language asked for, where the node has letters for it.
	 */
	combination: string;
}

/** "Home" for "Home-tab-label". */
const prefixOf = (tabId: string) => tabId.split('-', 1)[0];

/**
 * Searches the whole page, not the given notebookbar. Without a selected tab it gives an empty id,
 * and the checks that ask for it find no faults.
 */
function selectedTabId(): string {
	return document.querySelector('.ui-tab.notebookbar.selected')?.id ?? '';
}

export function checkTabContainerConsistency(notebookbar: NotebookbarBase): number {
	const tabId = selectedTabId();
	if (!tabId) return 0;
	const prefix = prefixOf(tabId);
	// Undefined for a tab that isn't in the list; the name isn't judged then.
	const name = notebookbar.getTabs().find(({ id }) => id === tabId)?.name;
	let faults = 0;
	if (name && name !== prefix) {
		faults += print(
			`Tab '${tabId}' has name '${name}' which does not match its id prefix '${prefix}'. The name must match so that accessibility shortcuts are assigned to its buttons.`,
		);
	}
	// Looks for the container in the page, while the shortcuts below are read from the JSON.
	if (!notebookbar.container.querySelector(`#${CSS.escape(`${prefix}-container`)}`)) {
		faults += print(
			`Selected tab '${tabId}' has no matching container '#${prefix}-container' in the DOM. Accessibility shortcuts for this tab's buttons will not work.`,
		);
	}
	// Includes the faults of the shortcuts, so a caller must not add `checkDuplicateShortcuts` for
	// the same tab again.
	return faults + checkDuplicateShortcuts(tabId);
}

export function checkDuplicateShortcuts(selectedTabId: string): number {
	const notebookbar = app.map.uiManager.notebookbar;
	if (!notebookbar?.getTabs()) return 0;
	let node: WidgetJSON | undefined = notebookbar.getFullJSON();
	// Follows first children only. If "ContextContainer" isn't on that way, the list of shortcuts
	// stays empty and the result is 0.
	while (node && node.id !== 'ContextContainer') node = node.children?.[0];
	const container = node?.children
		?.map(({ children = [] }) => children[0])
		.find((first) => first?.id === `${prefixOf(selectedTabId)}-container`);
	const items: ShortcutItem[] = [];
	// An empty language becomes undefined, which selects the default letters.
	collectAllCombinations(container?.children ?? [], items, app.UI.language.fromURL || undefined);
	let faults = 0;
	for (const [index, first] of items.entries()) {
		// Starts after the first item, so each pair is compared once: four items make six pairs.
		for (const second of items.slice(index + 1)) {
			const fault = faultOfPair(first, second);
			if (fault) faults += print(`Tab '${selectedTabId}'${fault}`);
		}
	}
	return faults;
}

function faultOfPair(first: ShortcutItem, second: ShortcutItem): string | undefined {
	// Must come first, since equal letters are also prefixes of each other.
	if (first.combination === second.combination) {
		return ` has duplicate shortcut '${first.combination}' on '${first.id}' and '${second.id}'. Each shortcut within a tab must be unique.`;
	}
	// Sorting by length makes the answer independent of the order in the tab: "AB" before "A"
	// still gives "A" as the short one.
	const [short, long] = [first, second].sort((a, b) => a.combination.length - b.combination.length);
	if (!long.combination.startsWith(short.combination)) return undefined;
	return `: shortcut '${short.combination}' on '${short.id}' is a prefix of '${long.combination}' on '${long.id}', making '${long.id}' unreachable.`;
}

/** The letters of a group count only when it has folded, and then those in it don't. */
export function collectAllCombinations(
	node: WidgetJSON | WidgetJSON[],
	items: ShortcutItem[],
	language?: string,
): void {
	// `flat()` lets a single node and a list take the same path.
	for (const { id, type, children = [], accessibility } of [node].flat()) {
		const { combination, ...others } = (accessibility ?? {}) as KeyTip;
		if (combination && type !== 'overflowgroup') {
			// Missing or null letters for the language fall back to the default: with "de", "AB"
			// stays if its entry is null, while "A" with the entry "Z" becomes "Z".
			const own = language && others[language];
			items.push({ id: id || 'unknown', combination: own ? String(own) : combination });
		}
		collectAllCombinations(children, items, language);
	}
}

/**
 * Depth first, with the node itself ahead of its children, so the first match in tree order wins.
 */
export function findJSONNodeById(node: WidgetJSON, id: string): WidgetJSON | undefined {
	if (node.id === id) return node;
	for (const child of node.children ?? []) {
		const found = findJSONNodeById(child, id);
		if (found) return found;
	}
}

export function checkOverflowGroupChildIds(notebookbar: NotebookbarBase): number {
	const tabId = selectedTabId();
	const container = tabId && findJSONNodeById(notebookbar.getFullJSON(), `${prefixOf(tabId)}-container`);
	let faults = 0;
	// Goes on into the children of a group too, so groups inside groups are checked as well.
	const visit = ({ id, type, children = [] }: WidgetJSON) => {
		if (type === 'overflowgroup' && id) {
			findDuplicateIdInChildren(id, children, () => {
				faults += print(
					`Overflow group '${id}' contains a child with the same id. This breaks accessibility shortcut resolution because querySelector matches the parent instead of the child.`,
				);
			});
		}
		children.forEach(visit);
	};
	if (container) container.children?.forEach(visit);
	return faults;
}

/** Calls back once for each list in which the id stands. */
export function findDuplicateIdInChildren(
	parentId: string,
	children: WidgetJSON[],
	onDuplicate: (id: string) => void,
): void {
	for (const { id, children: inner = [] } of children) {
		if (id === parentId) {
			onDuplicate(parentId);
			// Ends this list at its first match, so two equal ids side by side call back once.
			// Lists below earlier siblings have been searched by then; later siblings are not.
			return;
		}
		findDuplicateIdInChildren(parentId, inner, onDuplicate);
	}
}
