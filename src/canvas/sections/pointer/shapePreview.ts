/** While the server drags a shape that it draws itself, the last picture of the shape goes with the mouse. */

import { app } from '../../../core/app';
import { TextSelections } from '../../../layer/TextSelections';
import type { DragDistance } from '../../CanvasSectionObject';

export function showShapeDragPreview([dx, dy]: DragDistance): void {
	const { handlesSection: handles, extraInfo } = app.definitions.graphicSelection;
	const { svg, hasVideo } = handles?.sectionProperties ?? {};
	if (!handles || !svg || hasVideo || !extraInfo?.isDraggable) return;
	// Text is selected within the shape.
	if (app.file.textCursor.visible || TextSelections.isActive()) return;
	const [left, top] = handles.myTopLeft;
	handles.sectionProperties.lastDragDistance = [dx, dy];
	svg.style.left = `${(left + dx) / app.dpiScale}px`;
	svg.style.top = `${(top + dy) / app.dpiScale}px`;
	svg.style.opacity = '0.5';
	handles.showSVG();
	app.sectionContainer.requestReDraw();
}

export function hideShapeDragPreview(): void {
	const { handlesSection: handles } = app.definitions.graphicSelection;
	const svg = handles?.sectionProperties.svg;
	if (!handles || !svg) return;
	handles.sectionProperties.lastDragDistance = [0, 0];
	svg.style.opacity = '1';
	handles.hideSVG();
}
