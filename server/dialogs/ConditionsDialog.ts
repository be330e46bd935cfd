/** Lists the conditional formats of a sheet. The chosen one can be changed there, and deleted. */

import type { TreeViewEntry, TreeViewJSON } from '../../src/protocol/dialogs/trees';
import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { nameOfRange } from '../sheet/addresses';
import { type Condition, colours, RuleNumber } from '../sheet/conditions/Condition';
import { changeCondition } from '../sheet/conditions/changes';
import { written } from '../sheet/languages';
import type { SheetView } from '../sheet/SheetView';
import { Translator } from '../translation/Translator';
import { ConditionDialog, ruleNames, setNames } from './ConditionDialog';
import { close, type DialogContent, DialogWindow, dialogWith } from './DialogWindow';

const TITLE = 'Conditional Formats';

export class ConditionsDialog extends DialogWindow<SheetView> {
	/** Its number. */
	private chosen?: number;
	private shown = '';

	protected override describe(): DialogContent {
		const buttons = [
			close,
			{ id: 'new', text: 'New' },
			{ id: 'edit', text: 'Edit' },
			{ id: 'delete', text: 'Delete' },
		];
		return dialogWith(buttons, 'ConditionsDialog', TITLE, [this.list()]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { view } = this;
		if (id === 'conditions' && cmd === 'select') {
			this.chosen = Number(data);
			this.order({ control_id: 'conditions', action_type: 'select', position: data });
		}
		if (cmd !== 'click') return;
		const known = view.sheet.conditions.all.find(({ condition }) => condition.id === this.chosen);
		if (id === 'new') {
			const rule = { kind: 'rule', rule: RuleNumber.greater, values: [''], colour: colours[0][1] } as const;
			new ConditionDialog(view, rule).open();
		} else if (known && id === 'edit') new ConditionDialog(view, known.condition, known.condition.id).open();
		else if (known && id === 'delete') changeCondition(view, view.sheet, known.condition.id);
	}

	override onDocumentChange(): void {
		const before = this.shown;
		const list = this.list();
		if (this.shown !== before) this.update(list);
	}

	/** When the chosen one is gone, the first takes its place. */
	private list(): TreeViewJSON {
		const { sheet, language } = this.view;
		const { all } = sheet.conditions;
		if (!all.some(({ condition }) => condition.id === this.chosen)) this.chosen = all[0]?.condition.id;
		const entries = all.map(({ condition, first, last }): TreeViewEntry => {
			const text = describe(condition, language);
			const columns = [{ text }, { text: nameOfRange({ first, last }) }];
			return { row: condition.id, text, columns, selected: condition.id === this.chosen };
		});
		this.shown = JSON.stringify(entries);
		return { type: 'treelistbox', id: 'conditions', aria: { label: TITLE }, heightRows: 8, entries };
	}
}

function describe(condition: Condition, language: string): string {
	const say = (text: string) => Translator.say(language, text);
	const nameOf = (own: number) => say(colours.find(([, colour]) => colour === own)?.[0] ?? '');
	switch (condition.kind) {
		case 'scale':
			return `${say('Color Scale')}: ${condition.colours.map(nameOf).join(' - ')}`;
		case 'bar':
			return `${say('Data Bar')}: ${nameOf(condition.colour)}`;
		case 'signs':
			return `${say('Icon Set')}: ${say(setNames[condition.set])}`;
		case 'rule': {
			const { rule, values, colour } = condition;
			const name = say(ruleNames.find(([known]) => known === rule)![1]);
			const given = values.map((value) => written(value, language)).join(' - ');
			return `${name}${given && ` ${given}`}: ${nameOf(colour)}`;
		}
	}
}
