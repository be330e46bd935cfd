/** Who answers at a place. */

import type { ObjectPlace } from '../objects/places';
import { selection } from '../selection';
import type { ClassicContext } from './ClassicContext';
import { ClassicDiagramContext } from './ClassicDiagramContext';
import { ClassicFormulaContext } from './ClassicFormulaContext';
import { ClassicGroupContext } from './ClassicGroupContext';
import { ClassicInPlaceContext } from './ClassicInPlaceContext';
import { ClassicPageContext } from './ClassicPageContext';
import { ClassicSceneContext } from './ClassicSceneContext';
import { ClassicSpreadsheetContext } from './ClassicSpreadsheetContext';
import { ClassicTableContext } from './ClassicTableContext';

/**
 * It hands itself on as a value, so a context can ask for another one without importing this
 * module, which would close an import cycle.
 */
export function contextFor(place: ObjectPlace): ClassicContext {
	switch (place.kind) {
		case 'inPlace': {
			const { inPlaceTavlo, inPlaceMath } = selection;
			// Tested first, so `inPlaceTavlo` wins where both flags are set. They are read at each
			// call: the same place can get another context later.
			if (inPlaceTavlo) return new ClassicSpreadsheetContext(place.object, contextFor);
			return new (inPlaceMath ? ClassicFormulaContext : ClassicInPlaceContext)(place.object, contextFor);
		}
		case 'group':
			return new ClassicGroupContext(place.group);
		case 'table':
			return new ClassicTableContext(place.table, place.group);
		case 'diagram':
			return new ClassicDiagramContext(place.diagram, contextFor);
		case 'scene':
			return new ClassicSceneContext(place.scene, contextFor);
		// A kind added to `ObjectPlace` without a case of its own lands here too, with no error
		// from the type checker.
		default:
			return new ClassicPageContext();
	}
}
