/** Has spreadsheets drawn from blocks of their cells. `documentLayers` loads it where the page wants that. */

import { publishIn } from '../../../../core/publishIn';
import '../../../../app/vector/feature';
import { addRenderer } from '../../../../app/tiles/Renderer';
import { TavloObjectView } from '../../../../app/vector/sheets/TavloObjectView';
import { TavloVectorManager } from '../../../../app/vector/sheets/TavloVectorManager';
import {
	tavloApplyTextStyles,
	tavloBlockKey,
	tavloBlockWithoutCellText,
	tavloTextStrips,
	tavloUpdatedBlock,
} from '../../../../vector/sheets/blocks';
import { tavloCellMap, tavloCellStart, tavloIndexShift } from '../../../../vector/sheets/cellMaps';
import { tavloHeldBlocks } from '../../../../vector/sheets/heldBlocks';
import { tavloMirroredTextRuns } from '../../../../vector/sheets/mirroredText';
import {
	tavloMatrixInPrintTwips,
	tavloMessageHasPositions,
	tavloMessageInPrintTwips,
	tavloPlacedCaret,
	tavloPointInPrintTwips,
	tavloPositionKeys,
} from '../../../../vector/sheets/objectMessages';
import {
	tavloIdentityPlacing,
	tavloLayerId,
	tavloPlacedMatrix,
	tavloPlacedObject,
	tavloTwipsMap,
} from '../../../../vector/sheets/objectPlacing';
import { tavloPlacedBlock } from '../../../../vector/sheets/placement';
import { TavloVectorContentSection } from './TavloVectorContentSection';

// Runs as soon as the module is loaded, so an import for that effect alone is enough to publish
// the names under `vexa`. The tests set `window.vexa` to an empty object first and import the
// module only then. The keys are the imported names themselves, so renaming one of them also
// changes the name that is published.
publishIn('vexa', {
	TavloObjectView,
	TavloVectorManager,
	tavloApplyTextStyles,
	tavloBlockKey,
	tavloBlockWithoutCellText,
	tavloCellMap,
	tavloCellStart,
	tavloHeldBlocks,
	tavloIdentityPlacing,
	tavloIndexShift,
	tavloLayerId,
	tavloMatrixInPrintTwips,
	tavloMessageHasPositions,
	tavloMessageInPrintTwips,
	tavloMirroredTextRuns,
	tavloPlacedBlock,
	tavloPlacedCaret,
	tavloPlacedMatrix,
	tavloPlacedObject,
	tavloPointInPrintTwips,
	tavloPositionKeys,
	tavloTextStrips,
	tavloTwipsMap,
	tavloUpdatedBlock,
});

// The manager takes a function that makes its section, not a finished section, because the section
// wants the manager in its constructor and so can't be made before it. Each call of the outer
// function makes a new manager, so two calls never share one.
addRenderer('spreadsheet', () => new TavloVectorManager((manager) => new TavloVectorContentSection(manager)));
