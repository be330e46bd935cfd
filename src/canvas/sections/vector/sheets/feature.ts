/** Has spreadsheets drawn from blocks of their cells. `documentLayers` loads it where the page wants that. */

import '../../../../app/vector/feature';
import { addRenderer } from '../../../../app/tiles/Renderer';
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
import { tavloPlacedBlock } from '../../../../vector/sheets/placement';
import { TavloVectorContentSection } from './TavloVectorContentSection';

Object.assign((window as unknown as { vexa: object }).vexa, {
	TavloVectorManager,
	tavloApplyTextStyles,
	tavloBlockKey,
	tavloBlockWithoutCellText,
	tavloCellMap,
	tavloCellStart,
	tavloHeldBlocks,
	tavloIndexShift,
	tavloMirroredTextRuns,
	tavloPlacedBlock,
	tavloTextStrips,
	tavloUpdatedBlock,
});

addRenderer('spreadsheet', () => new TavloVectorManager((manager) => new TavloVectorContentSection(manager)));
