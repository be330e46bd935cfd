/**
 * What comes with a presentation or a drawing: its layer, the list of its slides or pages, and what shows at objects in which
 * somebody writes.
 */

import { ShapeLockCalloutSection } from '../../canvas/sections/locks/ShapeLockCalloutSection';
import { ShapeLockLabelSection } from '../../canvas/sections/locks/ShapeLockLabelSection';
import { app } from '../../core/app';
import { PartsPreview } from './PartsPreview';

export { DocumentLayer } from '../../layer/tile/slides/SlidraTileLayer';

app.definitions.partsPreview = PartsPreview;
app.definitions.shapeLockLabelSection = ShapeLockLabelSection;
app.definitions.shapeLockCalloutSection = ShapeLockCalloutSection;
app.events.on('TextCursorVisibility', ShapeLockCalloutSection.onTextCursorVisibility);
