/** Keys for the selected objects. */

import { RenderManager } from '../../app/tiles/RenderManager';
import { app } from '../../core/app';
import type { Way } from '../contexts/ClassicContext';
import type { GraphicSelection } from '../GraphicSelection';
import { Interaction } from '../Interaction';

/** By the names of the arrow keys. */
const ways = new Map<string, Way>([
	['ArrowUp', { x: 0, y: -1 }],
	['ArrowDown', { x: 0, y: 1 }],
	['ArrowLeft', { x: -1, y: 0 }],
	['ArrowRight', { x: 1, y: 0 }],
]);

export const objectKeys = {
	/** True when the key is used up. */
	handleKeyboard(this: GraphicSelection, event: KeyboardEvent): boolean {
		if (app.file.textCursor.visible || !RenderManager.drawsSlidesFromVectors()) return false;
		const { key, shiftKey, ctrlKey, altKey, metaKey } = event;
		const context = Interaction.context();
		const way = ways.get(key);
		if (way) return context.arrowKey(way, event);
		if (this.travelByKey(event)) return true;
		if (!this.hasActiveSelection()) return false;
		if (key === 'Escape') return context.escape();
		return key === 'Enter' && !(shiftKey || ctrlKey || altKey || metaKey) && context.enterKey();
	},

	/** From object to object, and into and out of groups. */
	travelByKey(this: GraphicSelection, { key, shiftKey, altKey, ctrlKey, metaKey }: KeyboardEvent): boolean {
		const context = Interaction.context();
		const isCommand = ctrlKey || metaKey;
		if (key === 'Tab') return !isCommand && !altKey && context.tabKey(!shiftKey);
		if (key === 'Home' || key === 'End') return isCommand && !shiftKey && context.toAnEnd(key === 'Home');
		if (key !== 'F3' || shiftKey || altKey) return false;
		return isCommand ? context.leaveKey() : context.enterKey();
	},

	/** The selected objects go one step. */
	moveByKey(this: GraphicSelection, _towards: Way, _event: KeyboardEvent): boolean {
		return false;
	},
};
