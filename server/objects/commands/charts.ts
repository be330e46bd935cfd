/** What people do with the one chart that is selected. */

import { ChartDataDialog } from '../../dialogs/ChartDataDialog';
import { choice, type Field, words } from '../../dialogs/FormDialog';
import { editObjects } from '../editing';
import type { ChartFields } from '../fields';
import type { PageObject } from '../PageObject';
import { ObjectDialog } from './dialogs';
import type { ObjectCommand, ObjectCommands, Selected } from './ObjectCommand';

interface SelectedChart {
	object: PageObject;
	chart: ChartFields;
}

/**
 * Only for a single object: with several selected there is no chart to work on, even if one of
 * them is one. At least one must be selected, as its fields are read at once.
 */
function chartIn({ objects: [object, ...others] }: Selected): SelectedChart | undefined {
	const { chart } = object.fields;
	return chart && !others.length ? { object, chart } : undefined;
}

/**
 * The change is put into the chart that the function is given, not into the one read before, so
 * what others have done to other fields stays.
 */
const set = ({ view, page, objects }: Selected, change: Partial<ChartFields>) =>
	page.changeChart(editObjects(view), objects[0], (chart) => ({ ...chart, ...change }));

/**
 * The dialog knows a kind only by its place in this list, both for showing it and for taking the
 * choice.
 */
const kinds: [kind: NonNullable<ChartFields['kind']>, name: string][] = [
	['columns', 'Columns'],
	['lines', 'Lines'],
	['pie', 'Pie'],
];

class ChartTypeDialog extends ObjectDialog {
	protected override readonly name = 'DiagramType';
	protected override readonly title = 'Chart Type';

	protected override fieldsOf(selected: Selected): Field[] {
		// Where no kind is stored, columns are chosen, as these are what is drawn then.
		const { kind = 'columns' } = chartIn(selected)?.chart ?? {};
		const names = kinds.map(([, name]) => name);
		const chosen = kinds.findIndex(([own]) => own === kind);
		return [choice('Chart Type', names, chosen, (at) => set(selected, { kind: kinds[at][0] }))];
	}
}

class ChartTitleDialog extends ObjectDialog {
	protected override readonly name = 'InsertMenuTitles';
	protected override readonly title = 'Titles';

	protected override fieldsOf({ view, page, objects: [object] }: Selected): Field[] {
		// Letters that are typed in a row are one step for Undo.
		const write = (title: string) =>
			page.changeChart(view.history.edit('title of a chart'), object, (chart) => ({ ...chart, title }));
		return [words('~Title', object.fields.chart?.title, write)];
	}
}

const forChart = (
	run: (selected: Selected, chart: SelectedChart) => void,
	state: (chart: SelectedChart) => string = () => 'enabled',
): ObjectCommand => ({
	// Looks for the chart itself and doesn't rely on `state` having been asked. Tells whether
	// there was one, whatever `run` did with it.
	run(selected) {
		const chart = chartIn(selected);
		if (chart) run(selected, chart);
		return chart !== undefined;
	},
	state(selected) {
		const chart = chartIn(selected);
		return chart ? state(chart) : 'disabled';
	},
});

/**
 * A field that isn't there counts as off, so the first press sets it to true. The new value is
 * settled when the command runs: if the change is made anew later, it sets the same value and
 * doesn't switch back.
 */
const switches = (name: 'hasLegend' | 'hasGrid') =>
	forChart(
		(selected, { chart }) => set(selected, { [name]: !chart[name] }),
		({ chart }) => String(chart[name] === true),
	);

/**
 * The first three open dialogs, which make their changes later; the last two change the chart at
 * once.
 */
export const chartCommands: ObjectCommands = {
	// Numbers that come from cells are written there.
	DiagramData: forChart(
		({ view }, { object }) => !object.fields.cells && new ChartDataDialog(view, object).open(),
		({ object }) => (object.fields.cells ? 'disabled' : 'enabled'),
	),
	DiagramType: forChart(({ view }) => new ChartTypeDialog(view).open()),
	InsertMenuTitles: forChart(({ view }) => new ChartTitleDialog(view).open()),
	ToggleLegend: switches('hasLegend'),
	ToggleGridHorizontal: switches('hasGrid'),
};
