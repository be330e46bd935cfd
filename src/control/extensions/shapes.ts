/**
 * What extensions say of themselves may be anything. Menus, ribbon and keys are made for all of them together: what isn't as it
 * should be is left out before it takes these from everybody.
 */

type Check = (value: unknown) => boolean;

const isText: Check = (value) => typeof value === 'string';
const isList =
	(isEntry: Check): Check =>
	(value) =>
		Array.isArray(value) && value.every(isEntry);
/** By their names, also those that may be left out. */
const has =
	(needed: Record<string, Check>, others: Record<string, Check> = {}): Check =>
	(value) => {
		if (typeof value !== 'object' || value === null) return false;
		const members = value as Record<string, unknown>;
		return (
			Object.entries(needed).every(([name, isRight]) => isRight(members[name])) &&
			Object.entries(others).every(([name, isRight]) => members[name] === undefined || isRight(members[name]))
		);
	};

export const isManifest = has({}, { name: isText, icon: isText, entry: isText, supports: isList(isText) });

const isItem = has({}, { command: isText });
const isTabItem = has({}, { command: isText, title: isText, items: isList(isItem) });
const isGroup = has({}, { label: isText, items: isList(isTabItem) });

export const isContributions = has(
	{},
	{
		commands: isList(has({ id: isText }, { title: isText, icon: isText })),
		extensionsMenu: isList(isItem),
		menus: (menus) => has({})(menus) && Object.values(menus as object).every(isList(isText)),
		notebookbar: isList(has({ tab: isText }, { groups: isList(isGroup) })),
		keybindings: isList(has({ command: isText, key: isText }, { modifier: isList(isText) })),
	},
);

/** Of the menu that an add-on builds. */
export const isMenuItem = has({}, { functionName: isText, caption: isText });
