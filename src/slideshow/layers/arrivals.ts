/** The pictures of slides as they come from the server. Those that slides share are kept once for all of them. */

import { app } from '../../core/app';
import type {
	FieldPlaceholder,
	LayerOfField,
	LayerOfTarget,
	LayerPicture,
	SlideInfo,
	SlideLayerInfo,
} from '../../protocol/slides/show';
import type { LayerDrawing } from './LayerDrawing';
import type { LayerImageInfo } from './LayerRenderer';

/** One of the pictures of a master page or a slide, from back to front. */
export interface LayerEntry {
	type: SlideLayerInfo['type'];
	/**
	 * Follows `type`: a bitmap has a LayerImageInfo, a placeholder a FieldPlaceholder, an animated
	 * entry an AnimatedLayerInfo. The casts in composing rely on that pairing.
	 */
	content: LayerImageInfo | FieldPlaceholder | AnimatedLayerInfo;
	isField?: boolean;
	videoId?: number | string;
	gifId?: number | string;
	/**
	 * Lets composing leave the still picture out while the gif plays.
	 */
	hasOnlyGif?: boolean;
}

/** What an effect moves, drawn alone. */
export interface AnimatedLayerInfo extends LayerOfTarget {
	content: LayerImageInfo;
}

/** The text of a field, as a slide has it. */
export interface TextFieldInfo extends LayerOfField {
	content: LayerImageInfo;
}

export interface ArrivedLayer {
	message?: SlideLayerInfo;
	/** Decoded. */
	image?: HTMLImageElement;
}

export const arrivals = {
	onSlideLayerMsg(this: LayerDrawing, event: ArrivedLayer): void {
		if (this.isDisposed()) return;
		// The whole call is put off, so the checks below are made anew against the state in which
		// it runs again.
		if (this.isTransitionActive) {
			this.queuedLayers.push(() => this.onSlideLayerMsg(event));
			return;
		}
		// Those that are asked for again bring all of it.
		if (this.isAnswerOutdated) return;
		const { message, image } = event;
		const info = message && this.infoOf(message.slideHash);
		const drop = (reason: string) => app.console.log(`LayerDrawing.onSlideLayerMsg: ${reason}`);
		if (!message) drop('no json data available.');
		else if (!info) drop(`no slide info available for ${message.slideHash}.`);
		else if (!message.content) drop('no layer content available.');
		else this.handleMsg(info, message, image);
	},

	handleMsg(this: LayerDrawing, info: SlideInfo, message: SlideLayerInfo, image?: HTMLImageElement): void {
		// Noted before the handlers look at the picture, so a layer they drop counts here too.
		this.noteLayer(info, message.group);
		if (message.group === 'Background') this.handleBackgroundLayerMsg(info, message, image);
		else if (message.group === 'MasterPage') this.handleMasterPageLayerMsg(info, message, image);
		else if (message.group === 'DrawPage') this.handleDrawPageLayerMsg(info, message, image);
		else if (message.group === 'TextFields') this.handleTextFieldsLayerMsg(info, message, image);
	},

	handleBackgroundLayerMsg(
		this: LayerDrawing,
		info: SlideInfo,
		{ type, content }: SlideLayerInfo,
		image?: HTMLImageElement,
	): void {
		if (!info.background || type !== 'bitmap') return;
		const picture = content as LayerPicture;
		if (!this.checkAndAttachImageData(picture, image)) return;
		// Kept in two steps: the page leads to a checksum, and the checksum to the picture. Pages
		// with the same background thus share one picture, and a new one for a page only changes
		// where it points.
		this.backgroundChecksums.set(pageOfBackground(info), picture.checksum);
		this.cachedBackgrounds.set(picture.checksum, picture);
	},

	handleMasterPageLayerMsg(
		this: LayerDrawing,
		{ masterPage, masterPageObjectsVisibility }: SlideInfo,
		{ type, content, index, isField, videoId }: SlideLayerInfo,
		image?: HTMLImageElement,
	): void {
		if (!masterPageObjectsVisibility) return;
		const entries = entriesFor(this.cachedMasterPages, masterPage, index);
		// Layers are expected in order, each index being the length of the list so far. A gap is
		// only logged: if index 1 was dropped, index 2 finds one entry, and is still put on top of
		// it.
		if (entries.length !== index) {
			app.console.log('LayerDrawing.handleMasterPageLayerMsg: missed any layers ?');
		}
		// Only bitmaps need a picture. A placeholder goes in without one, and marks how deep the
		// field stands among the layers.
		if (type === 'bitmap' && !this.checkAndAttachImageData(content as LayerPicture, image)) return;
		entries.push({ type, content: content as LayerEntry['content'], isField, videoId });
	},

	handleDrawPageLayerMsg(
		this: LayerDrawing,
		{ hash }: SlideInfo,
		{ type, content, index, videoId, gifId, hasOnlyGif }: SlideLayerInfo,
		image?: HTMLImageElement,
	): void {
		const entries = entriesFor(this.cachedDrawPages, hash, index);
		if (entries.length !== index) {
			app.console.log('LayerDrawing.handleDrawPageLayerMsg: missed any layers ?');
		}
		if (type === 'bitmap' && !this.checkAndAttachImageData(content as LayerPicture, image)) return;
		const target = content as AnimatedLayerInfo;
		if (type === 'animated' && target.type === 'bitmap') {
			if (!this.checkAndAttachImageData(target.content, image)) return;
			// The element, if there is one, gets the target after its picture was attached, so it
			// can draw it by itself from then on.
			this.compositor.getAnimatedElement(hash, target.hash)?.updateAnimationInfo(target);
		}
		entries.push({ type, content: content as LayerEntry['content'], videoId, gifId, hasOnlyGif });
	},

	handleTextFieldsLayerMsg(
		this: LayerDrawing,
		{ hash }: SlideInfo,
		{ content }: SlideLayerInfo,
		image?: HTMLImageElement,
	): void {
		const field = content as TextFieldInfo;
		if (!this.checkAndAttachImageData(field.content, image)) return;
		// The slide's own map leads from the field to a checksum, so a field that comes again
		// replaces its text, and slides with equal text share one picture.
		const fields = this.slideTextFieldsMap.get(hash) ?? new Map<string, string>();
		fields.set(field.hash, field.content.checksum);
		this.slideTextFieldsMap.set(hash, fields);
		this.cachedTextFields.set(field.content.checksum, field);
	},

	checkAndAttachImageData(
		this: LayerDrawing,
		picture: LayerImageInfo | undefined,
		image?: HTMLImageElement,
	): boolean {
		// Writes the picture into the message's own object, which the caches then keep. Callers
		// must not store the content when this gives false, or drawing would find no data in it.
		if (picture && image && (picture.type !== 'png' || image.src)) {
			picture.data = image;
			return true;
		}
		app.console.log('LayerDrawing.checkAndAttachImageData: no bitmap available.');
		return false;
	},
};

/** Whose background a slide shows. */
export function pageOfBackground({ hash, masterPage, background }: SlideInfo): string {
	// Slides without a background of their own all give their master page, so one picture serves
	// them.
	return background?.isCustom ? hash : masterPage;
}

/** The first picture of a page begins it anew. */
function entriesFor(pages: Map<string, LayerEntry[]>, page: string, index: number): LayerEntry[] {
	// Without the fresh list at index 0, a page that is sent again would pile its layers on the
	// old ones. A later index without a list starts an empty one, which the callers log as a gap.
	const entries = (index !== 0 && pages.get(page)) || [];
	pages.set(page, entries);
	return entries;
}
