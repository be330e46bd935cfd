/** One conditional format: a new one for the selected cells, or one that is there already. */

import type { WidgetEvent } from '../../src/protocol/dialogs/windows';
import { readNumber } from '../../src/vector/sheets/numbers';
import { dayOf } from '../sheet/formulas/days';
import { kept, written } from '../sheet/formulas/languages';
import {
	type Choice,
	colours,
	countOfValues,
	needsNumbers,
	type Rule,
	RuleNumber,
} from '../sheet/looks/conditions/Condition';
import { addCondition, changeCondition } from '../sheet/looks/conditions/changes';
import type { SheetView } from '../sheet/SheetView';
import { cancel, type DialogContent, ok } from './DialogWindow';
import { choice, type Field, FormDialog, words } from './FormDialog';

/**
 * Builds a form for one conditional format and, on OK, adds it to the sheet or changes the one it
 * was opened for. All that the form knows is in `chosen`, which the callbacks of the fields
 * replace as a whole and don't edit in place. Each callback starts from the choice that `fields()`
 * saw, so fields built before a change would bring back the older state if they were used again.
 * The kind of the choice decides which fields there are, and it stays the same while the window is
 * open. The names of rules and icon sets are exported because the list of formats describes its
 * rows with them.
 */
export const ruleNames: readonly [rule: RuleNumber, name: string][] = [
	[RuleNumber.greater, 'Values greater than'],
	[RuleNumber.less, 'Values less than'],
	[RuleNumber.equal, 'Values equal to'],
	[RuleNumber.between, 'Values between'],
	[RuleNumber.duplicate, 'Values duplicate'],
	[RuleNumber.containing, 'Containing text'],
	[RuleNumber.top, 'Top N elements'],
	[RuleNumber.topPercent, 'Top N percent'],
	[RuleNumber.bottom, 'Bottom N elements'],
	[RuleNumber.bottomPercent, 'Bottom N percent'],
	[RuleNumber.aboveAverage, 'Above Average'],
	[RuleNumber.belowAverage, 'Below Average'],
];

/** In the order of the gallery. */
export const setNames: readonly string[] = [
	'3 Arrows',
	'3 Gray Arrows',
	'3 Flags',
	'3 Traffic Lights',
	'3 Signs',
	'3 Symbols',
	'4 Arrows',
	'4 Gray Arrows',
	'4 Traffic Lights',
	'4 Ratings',
	'5 Arrows',
	'5 Quarters',
];

const titles = { rule: 'Condition', scale: 'Color Scale', bar: 'Data Bar', signs: 'Icon Set' };

export class ConditionDialog extends FormDialog<SheetView> {
	protected override readonly name = 'ConditionDialog';
	protected override readonly title: string;
	protected override readonly answers = [cancel, ok];
	/**
	 * The sheet from the time of opening. A change to a known format goes there, even if the view
	 * shows another sheet by then.
	 */
	private readonly sheet = this.view.sheet;

	constructor(
		view: SheetView,
		private chosen: Choice,
		/** Of one that is there already. */
		private readonly known?: number,
	) {
		super(view);
		this.title = titles[chosen.kind];
	}

	/** Whoever comes from a menu has chosen the rule there. */
	protected override describe(): DialogContent {
		const { chosen } = this;
		// In a rule, "Value" is the second field, so it has index 1 counted from zero. Moving the
		// fields in `fieldsOfRule` would put the focus elsewhere.
		const takesValue = chosen.kind === 'rule' && chosen.values.length > 0;
		return { ...super.describe(), ...(takesValue && { init_focus_id: 'field-1' }) };
	}

	protected override fields(): Field[] {
		const { chosen } = this;
		switch (chosen.kind) {
			case 'rule':
				return this.fieldsOfRule(chosen);
			case 'bar':
				return [
					this.colour('Colour', chosen.colour, (colour) => ({ ...chosen, colour })),
					choice('Style', ['Fading', 'Plain'], chosen.isFading ? 0 : 1, (place) => {
						this.chosen = { ...chosen, isFading: place === 0 };
					}),
				];
			case 'signs':
				return [
					choice('Style', [...setNames], chosen.set, (set) => {
						this.chosen = { ...chosen, set };
					}),
				];
			case 'scale':
				return this.fieldsOfScale(chosen.colours);
		}
	}

	private fieldsOfScale(own: readonly number[]): Field[] {
		const [lowest, highest] = [own[0], own.at(-1)!];
		const middle = own.length > 2 ? own[1] : undefined;
		// Two colours or three: a missing middle one is filtered out, so the list never has a
		// hole.
		const scale = (...colours: (number | undefined)[]): Choice => ({
			kind: 'scale',
			colours: colours.filter((colour) => colour !== undefined),
		});
		// "None" takes place 0 and moves each colour up by one. With no middle colour `findIndex`
		// gives -1, and adding 1 selects "None".
		const names = ['None', ...colours.map(([name]) => name)];
		return [
			this.colour('Lowest value', lowest, (colour) => scale(colour, middle, highest)),
			choice('Between them', names, colours.findIndex(([, colour]) => colour === middle) + 1, (place) => {
				// Place 3 means `colours[2]`. Place 0 reads `colours[-1]`, which is undefined, and
				// `scale` then leaves the middle out.
				this.chosen = scale(lowest, colours[place - 1]?.[1], highest);
			}),
			this.colour('Highest value', highest, (colour) => scale(lowest, middle, colour)),
		];
	}

	private fieldsOfRule(chosen: Rule): Field[] {
		const { rule, values, colour } = chosen;
		const { language } = this.view;
		const value = (label: string, at: number): Field => {
			// The stored text is shown in the language of the viewer, and what is typed is turned
			// back before it is stored.
			const field = words(label, written(values[at] ?? '', language), (text) => {
				this.chosen = { ...chosen, values: values.with(at, kept(text, language)) };
			});
			// Both value fields stay in the form for each rule, so the colour keeps its index.
			// With one value the second field has `at` 1, and 1 < 1 is false: it is disabled. Its
			// callback would throw there, as `with` takes no index beyond the end.
			return { ...field, widget: { ...field.widget, enabled: at < values.length } };
		};
		return [
			choice(
				'Condition',
				ruleNames.map(([, name]) => name),
				ruleNames.findIndex(([known]) => known === rule),
				(place) => {
					const [next] = ruleNames[place];
					// Values that still fit are carried over. Going from two values, "1" and "5",
					// to a rule with one keeps "1"; going back gives "1" and an empty text.
					const kept = Array.from({ length: countOfValues(next) }, (_, at) => values[at] ?? '');
					this.chosen = { ...chosen, rule: next, values: kept };
				},
			),
			value('Value', 0),
			value('Second value', 1),
			this.colour('Colour', colour, (colour) => ({ ...chosen, colour })),
		];
	}

	private colour(label: string, own: number, choose: (colour: number) => Choice): Field {
		const names = colours.map(([name]) => name);
		return choice(
			label,
			names,
			colours.findIndex(([, colour]) => colour === own),
			(place) => {
				this.chosen = choose(colours[place][1]);
			},
		);
	}

	/**
	 * The base class goes first, so that `chosen` is read only after it has handled the event.
	 * `take` has already closed this window when OK arrives, which is why an unfinished rule is
	 * opened again in a new dialog, with the same choice and id.
	 */
	override onEvent(event: WidgetEvent): void {
		super.onEvent(event);
		if (event.cmd === 'selected') this.onDocumentChange();
		if (event.id !== 'ok') return;
		const { view, sheet, chosen, known } = this;
		// It stays until there is something to compare with.
		if (chosen.kind === 'rule' && !isWhole(chosen)) new ConditionDialog(view, chosen, known).open();
		else if (known === undefined) addCondition(view, chosen);
		else changeCondition(view, sheet, known, chosen);
	}
}

/**
 * A rule without values is whole, since `every` holds for an empty list. Where numbers are needed,
 * a value is tried as a day first and then as a number; other rules only refuse blank text.
 */
function isWhole({ rule, values }: Rule): boolean {
	return values.every((value) =>
		needsNumbers(rule) ? !Number.isNaN(dayOf(value) ?? readNumber(value)) : value.trim(),
	);
}
