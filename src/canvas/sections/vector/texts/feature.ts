/** Has texts drawn from what is on their pages. It is loaded where the page wants that. */

import { publishIn } from '../../../../core/publishIn';
import '../../../../app/vector/feature';
import { addRenderer } from '../../../../app/tiles/Renderer';
import { PennarVectorManager } from '../../../../app/vector/texts/PennarVectorManager';
import { app } from '../../../../core/app';
import { TextPageVectorSection } from './TextPageVectorSection';

addRenderer(
	'text',
	() => new PennarVectorManager((manager) => new TextPageVectorSection(manager)),
	() => {
		const { pageRectangleList, pageIds } = app.file.pennar;
		// The two sides of a comparison come as tiles, and so do pages that can't be asked for.
		const isComparing = app.activeDocument?.activeLayout.type === 'ViewLayoutCompareChanges';
		return !isComparing && (!pageRectangleList.length || Boolean(pageIds?.length));
	},
);

publishIn('vexa', { PennarVectorManager, TextPageVectorSection });
