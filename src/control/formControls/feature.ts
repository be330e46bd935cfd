/** The controls of forms. They come with the first page that has some. */

import { publishIn } from '../../core/publishIn';
import { panes } from '../../map/view/focusRing';
import { formControlDrawers } from '../../vector/text/formControls';
import { makeElement, sizeOf, twipsPerPixel } from './elements';
import { VectorFormControlLayer } from './VectorFormControlLayer';
import { VectorFormControlRenderer } from './VectorFormControlRenderer';

export { VectorFormControlLayer };

formControlDrawers.make = (onPictureReady) => new VectorFormControlRenderer(onPictureReady);

// Right behind the document, in which they stand.
panes.unshift(VectorFormControlLayer._region());

publishIn('vexa', {
	VectorFormControlLayer,
	VectorFormControlRenderer: Object.assign(VectorFormControlRenderer, {
		twipsPerPixel,
		element: makeElement,
		sizeOf,
	}),
});
