/** Lists the conditional formats of a sheet. The chosen one can be changed there, and deleted. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { nameOfRange } from '../sheet/cells/addresses';
import { written } from '../sheet/formulas/languages';
import { type Condition, colours, RuleNumber } from '../sheet/looks/conditions/Condition';
import { changeCondition } from '../sheet/looks/conditions/changes';
import type { SheetView } from '../sheet/SheetView';
import { Translator } from '../translation/Translator';
import { ConditionDialog, ruleNames, setNames } from './ConditionDialog';
import { close, type DialogContent, dialogWith } from './DialogWindow';
import { ListDialog, type ListRow } from './ListDialog';

/**
 * Shows a row for each conditional format of the sheet in view and passes the work on: new and
 * changed ones go to `ConditionDialog`, deleting goes straight to `changeCondition`. Rows are
 * known by the id of their condition, which `choose` receives when one is selected and which a
 * click on a button looks up again.
 */
export class ConditionsDialog extends ListDialog<SheetView> {
	protected override readonly listId = 'conditions';
	protected override readonly title = 'Conditional Formats';

	protected override describe(): DialogContent {
		// Only "Close" has a response. The others leave the window open, and `open` closes just
		// windows of the same class, so the list stays there beside a `ConditionDialog`.
		const buttons = [
			close,
			{ id: 'new', text: 'New' },
			{ id: 'edit', text: 'Edit' },
			{ id: 'delete', text: 'Delete' },
		];
		return dialogWith(buttons, 'ConditionsDialog', this.title, [this.list()]);
	}

	override onEvent({ id, cmd, data }: WidgetEvent): void {
		const { view } = this;
		if (id === this.listId && cmd === 'select') this.choose(Number(data));
		if (cmd !== 'click') return;
		// Looked up anew at each click, because others may have deleted the chosen one meanwhile.
		// Then nothing is found, and "Edit" and "Delete" do nothing.
		const known = view.sheet.conditions.all.find(({ condition }) => condition.id === this.chosen);
		if (id === 'new') {
			const rule = { kind: 'rule', rule: RuleNumber.greater, values: [''], colour: colours[0][1] } as const;
			new ConditionDialog(view, rule).open();
		} else if (known && id === 'edit') new ConditionDialog(view, known.condition, known.condition.id).open();
		else if (known && id === 'delete') changeCondition(view, view.sheet, known.condition.id);
	}

	protected override rows(): ListRow[] {
		const { sheet, language } = this.view;
		return sheet.conditions.all.map(({ condition, first, last }) => ({
			number: condition.id,
			columns: [describe(condition, language), nameOfRange({ first, last })],
		}));
	}
}

function describe(condition: Condition, language: string): string {
	const say = (text: string) => Translator.say(language, text);
	// A colour that isn't in the palette gets an empty name.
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
			// Each rule that a condition can have needs an entry in `ruleNames`; without one this
			// throws, and the list can't be drawn.
			const name = say(ruleNames.find(([known]) => known === rule)![1]);
			const given = values.map((value) => written(value, language)).join(' - ');
			// In English, a rule with the values 1 and 5 reads "Values between 1 - 5: " and then
			// its colour. Without values the space before them goes too.
			return `${name}${given && ` ${given}`}: ${nameOf(colour)}`;
		}
	}
}
