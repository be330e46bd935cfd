/** Who answers at a place. */

import type { ObjectPlace } from '../objects/places';
import type { ClassicContext } from './ClassicContext';
import { ClassicDiagramContext } from './ClassicDiagramContext';
import { ClassicGroupContext } from './ClassicGroupContext';
import { ClassicInPlaceContext } from './ClassicInPlaceContext';
import { ClassicPageContext } from './ClassicPageContext';
import { ClassicSceneContext } from './ClassicSceneContext';
import { ClassicTableContext } from './ClassicTableContext';

export function contextFor(place: ObjectPlace): ClassicContext {
	switch (place.kind) {
		case 'inPlace':
			return new ClassicInPlaceContext();
		case 'group':
			return new ClassicGroupContext(place.group);
		case 'table':
			return new ClassicTableContext(place.table, place.group);
		case 'diagram':
			return new ClassicDiagramContext(place.diagram, contextFor);
		case 'scene':
			return new ClassicSceneContext(place.scene, contextFor);
		default:
			return new ClassicPageContext();
	}
}
