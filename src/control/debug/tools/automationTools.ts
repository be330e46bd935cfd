/*
 * Builds the checkboxes that drive a single automated user, created anew with each call and shared
 * by the closures of the list. One checkbox starts and stops it, while the others hand it tasks or
 * take them away. Tasks on cells, rows and columns are offered for spreadsheets only.
 */
import { AutomatedUser } from '../automatedUser/AutomatedUser';
import {
	deleteRowsColumns,
	insertRowsColumns,
	insertTypeShape,
	resizeRowsColumns,
	type Task,
	typeCellFormula,
} from '../automatedUser/tasks';
import type { DebugTool } from '../panel/tool';
import { type Situation, when } from './situation';

export function automationTools({ isSheet }: Situation): DebugTool[] {
	const user = new AutomatedUser();
	const taskTool = (name: string, task: Task): DebugTool => ({
		name,
		// The label is also the key of the task, so adding and removing must use the same name.
		onAdd: () => user.addTask(name, task),
		onRemove: () => user.removeTask(name),
	});
	return [
		{ name: 'Enable automated user', onAdd: () => user.start(), onRemove: () => user.stop() },
		...when(isSheet, taskTool('Click, type, delete, cells & formulas', typeCellFormula)),
		taskTool('Insert and delete shape', insertTypeShape),
		...when(
			isSheet,
			taskTool('Resize rows and columns', resizeRowsColumns),
			taskTool('Insert rows and columns', insertRowsColumns),
			taskTool('Delete rows and columns', deleteRowsColumns),
		),
	];
}
