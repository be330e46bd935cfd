/** What shows of slides in this view, for all who draw some of them on the canvas. */

import { app } from '../../../core/app';
import type { PageOptions } from '../SlidraVectorManager';

export function optionsOfView(): PageOptions {
	const editView = !app.file.fileBasedView;
	return { editView, withoutFormControls: editView && !app.map.isFormControlDesignMode() };
}
