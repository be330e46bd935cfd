/**
 * For what needs the widgets around one, as its label. Two layouting tasks from now all of them stand, also those of
 * an update that is still waiting for its turn.
 */

import { app } from '../../../core/app';

export function whenAllIsBuilt(task: () => void): void {
	const { layoutingService } = app;
	layoutingService.appendLayoutingTask(() => layoutingService.appendLayoutingTask(task));
}
