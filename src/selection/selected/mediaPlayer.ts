/** The player of a selected video or sound. */

import type { SelectionInfo } from '../../protocol/objects/selection';
import type { GraphicSelection } from '../GraphicSelection';

export const mediaPlayer = {
	onEmbeddedVideoContent(this: GraphicSelection, _info: SelectionInfo): void {},

	/** It lies over the selection. */
	followThePlayer(this: GraphicSelection): void {},

	dropThePlayer(this: GraphicSelection): void {},
};
