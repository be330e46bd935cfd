/** What comes with a presentation or a drawing: its layer, and the list of its slides or pages. */

import { app } from '../../core/app';
import { PartsPreview } from './PartsPreview';

export { DocumentLayer } from '../../layer/tile/slides/SlidraTileLayer';

app.definitions.partsPreview = PartsPreview;
