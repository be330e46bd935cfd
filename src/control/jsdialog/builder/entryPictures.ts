/**
 * Some lists show their entries as pictures that the engine draws: fonts, styles, gradients. Each is asked for when
 * its entry comes into view, and kept by the builder for when the list is built again.
 */

import { ownPicture } from '../../../app/icons/ownPictures';
import { RenderManager } from '../../../app/tiles/RenderManager';
import { app } from '../../../core/app';
import type { DocumentView } from '../../../map/DocumentView';
import type { WidgetAction } from '../../../protocol/dialogs/widgets';
import type { JSDialogBuilder } from './JSDialogBuilder';
import type { EntryPictures, WidgetElement } from './widgetTypes';

interface PendingRequest {
	sent: boolean;
	send(): void;
}

/** Sent and not answered, or waiting for the document. By the ids of the widget and the entry. */
const requests = new Map<string, PendingRequest>();

/** What asks for a picture whenever the element comes into view. */
const askers = new WeakMap<Element, () => void>();
let watcher: IntersectionObserver | undefined;

/**
 * Puts the picture in the place of `placeholder`, which stands for the entry inside `container`, or asks for it.
 * `counted` pictures belong to what the page still waits for.
 */
export function OnDemandRenderer(
	builder: JSDialogBuilder,
	controlId: string,
	controlType: string,
	entryId: number | string,
	placeholder: HTMLElement,
	container: HTMLElement,
	entryText: string,
	counted = true,
): void {
	RenderManager.appendAfterVisualsReady(() => {
		if (!container.contains(placeholder)) return;
		const pictureOf = () => builder.rendersCache.get(controlId)?.images.get(String(entryId));
		const picture = pictureOf();
		let watched = placeholder;
		if (picture) {
			watched = createPicture(picture, placeholder.className, entryText);
			placeholder.remove();
			container.append(watched);
			if (builder.rendersCache.get(controlId)!.persistent) return;
		}
		watch(watched, () => {
			if (pictureOf()) return;
			if (counted) countRequest(controlId, entryId);
			const isAlive = () => container.isConnected;
			RequestOnDemandRender(builder, controlType, controlId, entryId, isAlive, widthInTree(watched));
		});
	});
}

/** The engine is asked for the picture, once the document has loaded. */
export function RequestOnDemandRender(
	builder: JSDialogBuilder,
	controlType: string,
	controlId: string,
	entryId: number | string,
	isAlive: () => boolean,
	maxWidth = 0,
): void {
	const key = keyOf(controlId, entryId);
	const dpi = Math.trunc(100 * devicePixelRatio);
	const data = [entryId, dpi, dpi, ...(maxWidth > 0 ? [maxWidth] : [])].join(';');
	const request: PendingRequest = {
		sent: false,
		send() {
			if (isAlive()) {
				this.sent = true;
				builder.callback(controlType, 'render_entry', { id: controlId }, data, builder);
			} else {
				requests.delete(key);
				uncount(key);
			}
		},
	};
	requests.set(key, request);
	if (app.map?._docLoaded === false) sendWithDocument();
	else request.send();
}

/** A request that still waits stays: the answer belongs to an earlier one. */
export function OnDemandRenderAnswered(key: string): void {
	if (requests.get(key)?.sent) requests.delete(key);
}

/** The engine has drawn an entry. */
export function takeEntryPicture(
	builder: JSDialogBuilder,
	action: WidgetAction,
	target?: WidgetElement,
): void {
	const { control_id: id, image, persistent = false } = action;
	const entryId = action.position ?? action.data?.position;
	if (entryId === undefined || !image) return;
	const pictures = picturesOf(builder, id);
	pictures.persistent = persistent;
	pictures.images.set(String(entryId), image);
	const key = keyOf(id, entryId);
	OnDemandRenderAnswered(key);
	uncount(key);
	target?.updateRenders?.(Number(entryId));
}

/** Kept for a widget, which may have none yet. */
export function picturesOf(builder: JSDialogBuilder, controlId: string): EntryPictures {
	let pictures = builder.rendersCache.get(controlId);
	if (!pictures) {
		pictures = { images: new Map(), persistent: false, dpiScale: devicePixelRatio, texts: new Map() };
		builder.rendersCache.set(controlId, pictures);
	}
	return pictures;
}

/** What the engine has drawn stays for as long as the entry says the same. */
export function forgetChangedPictures(
	builder: JSDialogBuilder,
	controlId: string,
	texts: Map<string, string>,
): void {
	const pictures = picturesOf(builder, controlId);
	if (pictures.persistent) return;
	for (const entryId of pictures.images.keys()) {
		if (texts.get(entryId) !== pictures.texts.get(entryId)) pictures.images.delete(entryId);
	}
	pictures.texts = texts;
}

function keyOf(controlId: string, entryId: number | string): string {
	return `${controlId}:${entryId}`;
}

export function createPicture(address: string, classes: string, text: string): HTMLImageElement {
	const picture = document.createElement('img');
	picture.src = ownPicture(address);
	picture.alt = picture.title = text;
	picture.className = classes;
	return picture;
}

// --- What the page still waits for

export function countRequest(controlId: string, entryId: number | string): void {
	const key = keyOf(controlId, entryId);
	if (app.pendingOnDemandRenderRequests.has(key)) return;
	app.pendingOnDemandRenderRequests.add(key);
	app.pendingOnDemandRenders++;
}

function uncount(key: string): void {
	if (app.pendingOnDemandRenderRequests.delete(key)) app.pendingOnDemandRenders--;
}

// --- When to ask

/** For as long as the element is there: the engine may forget a request, and then scrolling back asks again. */
function watch(element: HTMLElement, ask: () => void): void {
	watcher ??= new IntersectionObserver(
		(changes) => {
			for (const { isIntersecting, target } of changes) if (isIntersecting) askers.get(target)?.();
		},
		{ threshold: 0.01 },
	);
	askers.set(element, ask);
	watcher.observe(element);
}

let heardMap: DocumentView | undefined;

/** Whenever the document has loaded, all that is unanswered goes out. It says so again with each status. */
function sendWithDocument(): void {
	if (heardMap === app.map) return;
	heardMap = app.map;
	let wasLoaded = false;
	app.map.on('docloaded', ({ status }) => {
		if (status && !wasLoaded) for (const request of [...requests.values()]) request.send();
		wasLoaded = status;
	});
}

/** How much room an entry of a list has from where it begins; 0 outside of lists. */
function widthInTree(element: HTMLElement): number {
	const list = element.closest('.ui-treeview');
	if (!list) return 0;
	const start = list.getBoundingClientRect().left + list.clientLeft - list.scrollLeft;
	const offset = element.getBoundingClientRect().left - start;
	const padding = Number.parseFloat(getComputedStyle(list).paddingInlineEnd) || 0;
	return Math.max(0, Math.floor(list.clientWidth - padding - offset));
}
