/** What effects ask of the pictures of the objects that they move. */

import { app } from '../../core/app';
import type { LayerOfTarget } from '../../protocol/slides/show';
import type { Picture } from '../context/RenderContext';
import type { AnimatedLayerInfo } from './arrivals';
import type { LayerDrawing } from './LayerDrawing';

export const targets = {
	getAnimatedLayerInfo(this: LayerDrawing, slideHash: string, target: string): AnimatedLayerInfo | null {
		app.console.debug(`LayerDrawing.getAnimatedLayerInfo(${slideHash}, ${target})`);
		// The search gives undefined for an unknown target, callers get null.
		return this.findTarget(slideHash, target) ?? null;
	},

	getLayerImage(this: LayerDrawing, slideHash: string, target: string): Picture | null {
		return this.findTarget(slideHash, target)?.content?.data ?? null;
	},

	getLayerBounds(this: LayerDrawing, slideHash: string, target: string): LayerOfTarget['bounds'] | null {
		const info = this.findTarget(slideHash, target);
		// Bounds count only together with content: an object that has none gives null, even if its
		// bounds are known.
		return (info?.content && info.bounds) ?? null;
	},

	findTarget(this: LayerDrawing, slideHash: string, target: string): AnimatedLayerInfo | undefined {
		// A slide whose layers aren't cached is searched as an empty list, so it looks the same as
		// an unknown target.
		const entries = this.cachedDrawPages.get(slideHash) ?? [];
		const contents = entries.map(({ content }) => content as AnimatedLayerInfo);
		// If two entries share a hash, the first one wins.
		return contents.find(({ hash }) => hash === target);
	},
};
