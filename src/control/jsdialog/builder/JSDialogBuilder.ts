/**
 * Turns descriptions of widgets into elements of the page; `K.Control.JSDialogBuilder`. Every window has a builder,
 * and every bar or panel that the server fills. What people do reaches the builder's callback, which tells the
 * server unless the owner has brought one of its own.
 */

import { app } from '../../../core/app';
import { Class } from '../../../core/Class';
import { addTopics, joinTopics } from '../../../core/joinTopics';
import type { DocumentView } from '../../../map/DocumentView';
import { elementIdOf, isShown, type WidgetJSON } from '../../../protocol/dialogs/widgets';
import { dialogEvent, type WindowKey, writeEventData } from '../../../protocol/dialogs/windows';
import { engineWidgets } from './engineWidgets';
import { gridPlacement } from './gridPlacement';
import { labelTexts } from './labelTexts';
import { widgetUpdates } from './updates';
import { WidgetLifetime } from './WidgetLifetime';
import { MakeIdUnique } from './widgetIds';
import { type BuilderKind, handlerOf } from './widgetTable';
import type {
	BuilderOptions,
	BuilderOwner,
	EntryPictures,
	JSDialogCallback,
	WidgetHandler,
} from './widgetTypes';

const topics = joinTopics(labelTexts, gridPlacement, widgetUpdates, engineWidgets);
type Topics = typeof topics;

export interface JSDialogBuilder extends Topics {}

/** Which widget an element belongs to, for when it is replaced. */
const lifetimes = new WeakMap<Element, WidgetLifetime>();

export class JSDialogBuilder extends Class {
	static {
		addTopics(JSDialogBuilder, topics);
	}

	declare options: BuilderOptions;
	readonly map: DocumentView;
	readonly wizard?: BuilderOwner;
	windowId?: WindowKey;
	readonly callback: JSDialogCallback;
	/** What each of the window's answer buttons answers. */
	readonly _responses = new Map<string, number | string>();
	/** The menus that widgets have brought, by the widget's id. */
	readonly _menus = new Map<string, WidgetJSON[]>();
	/** By the widget's id. They outlive the widgets, so that a list that is built again has its pictures. */
	readonly rendersCache = new Map<string, EntryPictures>();
	/** What an update is about to take off the page, while the new widget is built. */
	_replaced?: HTMLElement;

	/** Updates, and orders behind them, that haven't been carried out yet. */
	_waitingChanges = 0;

	/** Of the widget that is being built, and between builds that of the whole window. */
	private _lifetime = new WidgetLifetime();

	constructor(
		options: BuilderOptions,
		readonly kind: BuilderKind = 'dialog',
	) {
		super();
		this.options = options;
		this.map = options.map ?? app.map;
		this.wizard = options.mobileWizard;
		this.windowId = options.windowId;
		this.callback = options.callback ?? ((...event) => this._defaultCallbackHandler(...event));
	}

	/** Ends with the widget that is being built. Handlers keep it for what they listen to later. */
	get signal(): AbortSignal {
		return this._lifetime.signal;
	}

	setWindowId(id: WindowKey): void {
		this.windowId = id;
	}

	/** The window is gone, and whatever its widgets listened to. */
	end(): void {
		this._lifetime.end();
	}

	/** A widget that can't be built is logged and left out; the others of its window are there. */
	build(parent: HTMLElement, descriptions: WidgetJSON[], animate = false): void {
		for (const data of descriptions) {
			const outer = this._lifetime;
			this._lifetime = new WidgetLifetime(outer);
			try {
				this._buildWidget(parent, data, animate);
			} catch (failure) {
				app.console.error(`A widget could not be built: ${data?.type} ${data?.id}`, failure);
			} finally {
				this._lifetime = outer;
			}
		}
	}

	private _buildWidget(parent: HTMLElement, data: WidgetJSON, animate: boolean): void {
		const build = this._controlHandler(data.type);
		if (!build) {
			app.console.warn(`Unknown type of widget: ${data.type} ${data.id}`);
			return;
		}
		const children = Array.isArray(data.children) ? data.children : [];
		for (const child of children) linkToParent(child, data);
		// What holds a single widget needs no element around it.
		const isContainer = build === this._controlHandler('container');
		const inner = isContainer && children.length > 1 ? this._createContainer(parent, data) : parent;
		if (build(inner, data, this)) this.build(inner, children, animate);
		this.postProcess(parent, data);
	}

	/** Widgets that hold another one build it with its own handler. */
	_controlHandler(type: string): WidgetHandler | undefined {
		return handlerOf(type, this.kind);
	}

	/** Finishes a widget inside `parent`, also one that a handler has built without the builder. */
	postProcess(parent: HTMLElement, data: WidgetJSON): void {
		const element = data.id ? this._findElement(parent, data.id) : undefined;
		if (!element) return;
		if (!lifetimes.has(element)) lifetimes.set(element, this._lifetime);
		if (!isShown(data)) element.classList.add('hidden');
		if (data.cssClass) element.classList.add(...data.cssClass.split(/\s+/).filter(Boolean));
		if (data.left !== undefined || data.top !== undefined) this._setGridStyles(element, data);
	}

	/** The element is about to go: what its widget listened to ends. */
	_endWidget(element: Element): void {
		lifetimes.get(element)?.end();
	}

	/** An element with the widget's id, inside `parent`. */
	_createIdentifiable<Tag extends keyof HTMLElementTagNameMap>(
		tag: Tag,
		classes: string,
		parent: HTMLElement,
		data: WidgetJSON,
	): HTMLElementTagNameMap[Tag] {
		const element = document.createElement(tag);
		element.className = classes;
		if (data.id) element.id = elementIdOf(data.id);
		parent.append(element);
		return element;
	}

	/** The element of a widget. Ids come from outside and repeat between windows, so it is sought inside one. */
	_findElement(container: ParentNode, id: string): HTMLElement | undefined {
		const elementId = elementIdOf(id);
		if (!elementId) return undefined;
		// Browsers look these up. They would search through a large window for the attribute.
		return container.querySelector<HTMLElement>(`#${CSS.escape(elementId)}`) ?? undefined;
	}

	/** Tells the server. */
	_defaultCallbackHandler(
		type: string,
		cmd: string,
		object: { id?: string },
		data: unknown,
		_builder: unknown,
	): boolean {
		if (this.windowId === undefined) return false;
		const event = { id: object.id ?? '', cmd, data: writeEventData(data), type };
		app.socket.sendMessage(dialogEvent.write({ windowId: String(this.windowId), ...event }));
		return true;
	}

	private _createContainer(parent: HTMLElement, data: WidgetJSON): HTMLElement {
		const isColumn = data.vertical === true || data.vertical === 'true';
		const direction = isColumn ? 'vertical' : 'horizontal';
		const classes = `${this.options.cssClass} ui-container ${direction} ${data.class ?? ''}`;
		const element = this._createIdentifiable('div', classes, parent, data);
		element.id ||= MakeIdUnique('unnamed-container');
		return element;
	}
}

/** The way up stays out of what is written as JSON. */
function linkToParent(child: WidgetJSON, parent: WidgetJSON): void {
	if (typeof child !== 'object' || child === null) return;
	Object.defineProperty(child, 'parent', { value: parent, configurable: true, enumerable: false });
}
