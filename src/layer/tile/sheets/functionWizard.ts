/** On phones, the functions that could complete a formula fill a page of their own, category by category. */

import { _ } from '../../../core/translate';
import type { FunctionList, SheetFunction } from '../../../protocol/cells';
import type { WidgetJSON } from '../../../protocol/dialogs/widgets';

/** As the server describes dialogs. */
export interface WizardPage extends WidgetJSON {
	children: WidgetJSON[];
	/** The formula that is being typed stays in view. */
	keepFormulabarVisible?: boolean;
	index?: number;
}

export function functionWizard(list: FunctionList): WizardPage {
	const page: WizardPage = {
		id: 'funclist',
		type: '',
		text: _('Functions'),
		enabled: true,
		keepFormulabarVisible: true,
		children: [],
	};
	if (Array.isArray(list)) {
		page.children = list.map(entry);
		return page;
	}
	const panels = list.categories.map(
		({ name: text }, index): WizardPage => ({
			id: '',
			type: 'panel',
			text,
			index,
			enabled: true,
			children: [],
		}),
	);
	for (const item of list.functions) panels[item.category ?? -1]?.children.push(entry(item));
	page.children = panels;
	return page;
}

function entry({ signature, description = '', index, category }: SheetFunction): WidgetJSON {
	const name = nameOf(signature);
	const html = line('func-info-sig', signature) + line('func-info-desc', description);
	const info = { id: '', type: 'fixedtext', html, enabled: true, style: 'func-info' };
	return {
		id: '',
		type: 'tavlofuncpanel',
		text: name,
		functionName: name,
		index,
		category,
		enabled: true,
		children: [info],
	};
}

/** "SUM" of "SUM(number 1; …)". */
export function nameOf(signature: string): string {
	return signature.split('(', 1)[0];
}

/** Names of ranges come from the document: they are text, whatever they look like. */
function line(className: string, text: string): string {
	const element = document.createElement('div');
	element.className = className;
	element.textContent = text;
	return element.outerHTML;
}
