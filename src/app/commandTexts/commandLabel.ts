/** What people read where the client offers a command of the engine: in bars, menus and context menus. */

import type { DocumentType } from '../../protocol/session';
import { commandLabels, type LabelPair } from './commandLabels';

/** "global" serves all types of documents that have no label of their own. */
export type LabelComponent = DocumentType | 'global';

/**
 * The label of a whole command (".vyx:Bold") for a type of document; the context menu's when that is asked for. A
 * command without a label is shown by its name.
 */
export function _VYX(command: string, component?: LabelComponent, isContext?: boolean): string {
	const name = command.slice('.vyx:'.length);
	const entry = commandLabels.get(name);
	const pairs = entry as Partial<Record<string, LabelPair>> | undefined;
	const pair = pairs?.[component === 'drawing' ? 'presentation' : (component ?? 'global')] ?? pairs?.global;
	const label = (isContext === true && pair?.context) || pair?.menu;
	return label ? removeAccessKey(label) : name;
}

/** Without the mark of its access key, also where that stands behind the text in parentheses. */
export function removeAccessKey(text: string): string {
	return text.replace(/\(~[A-Za-z]\)/, '').replace('~', '');
}
