/** The commands for conditional formats. The galleries name their choices by numbers; without one, a window opens. */

import { ConditionDialog } from '../../../dialogs/ConditionDialog';
import { ConditionsDialog } from '../../../dialogs/ConditionsDialog';
import { argumentIn } from '../../../messages/arguments';
import type { SheetView } from '../../SheetView';
import { barColours, type Choice, countOfValues, isRule, RuleNumber, scales } from './Condition';
import { addCondition } from './changes';
import { setsOfSigns } from './signs';

type Command = [name: string, run: (view: SheetView, args?: unknown) => boolean];

const RED = 0xe05c4f;
/**
 * There is one empty text for each value the rule takes, so between starts with two and duplicate
 * with none.
 */
const ruleFor = (rule: RuleNumber): Choice => ({
	...{ kind: 'rule', rule, colour: RED },
	values: Array(countOfValues(rule)).fill(''),
});

/** `choices` are in the order of the gallery. */
function gallery(name: string, argument: string, choices: readonly Choice[]): Command {
	return [
		`.vyx:${name}`,
		(view, args) => {
			// Without the argument a window opens on the first choice. Otherwise the argument is
			// an index into the choices; one outside them, or one that is no number, finds
			// nothing, so the command changes nothing and returns false.
			const chosen = argumentIn(args, argument);
			if (chosen === undefined) return open(view, choices[0]);
			const choice = choices[Number(chosen)];
			if (choice) addCondition(view, choice);
			return choice !== undefined;
		},
	];
}

function open(view: SheetView, choice: Choice): boolean {
	// The result is not used, so only an exception from here keeps the window from opening.
	view.history.checkProtection();
	new ConditionDialog(view, choice).open();
	return true;
}

/**
 * The position in each list is the number that a client sends, so reordering changes what a
 * command means. For bars, all fading colours come first: the index barColours.length is the first
 * solid one.
 */
export const conditionCommands: Command[] = [
	gallery(
		'ColorScaleFormatDialog',
		'ColorScale',
		scales.map((colours) => ({ kind: 'scale', colours })),
	),
	gallery(
		'DataBarFormatDialog',
		'DataBar',
		[true, false].flatMap((isFading) =>
			barColours.map((colour): Choice => ({ kind: 'bar', colour, isFading })),
		),
	),
	gallery(
		'IconSetFormatDialog',
		'IconSet',
		setsOfSigns.map((_, set) => ({ kind: 'signs', set })),
	),
	['.vyx:ConditionalFormatDialog', (view) => open(view, ruleFor(RuleNumber.greater))],
	[
		'.vyx:ConditionalFormatEasy',
		(view, args) => {
			// A missing argument becomes NaN, so isRule has to refuse it before ruleFor counts its
			// values.
			const rule = Number(argumentIn(args, 'FormatRule'));
			return isRule(rule) && open(view, ruleFor(rule));
		},
	],
	...['ConditionalFormatManagerDialog', 'ConditionalFormatMenu'].map(
		(name): Command => [
			`.vyx:${name}`,
			(view) => {
				new ConditionsDialog(view).open();
				return true;
			},
		],
	),
];
