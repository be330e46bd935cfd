/** What the page's elements do alike: the busy arc, leaving the page, and being found in a dialog's description. */

export const elements = {
	/** How many milliseconds a finger stays down for a long press. */
	longPressTime: 550,

	/** Draws a turning arc until the caller clears the interval that it gets; `speed` is degrees per tick. */
	startSpinner(canvas: HTMLCanvasElement, speed: number): number {
		canvas.width = canvas.height = 50;
		const context = canvas.getContext('2d');
		if (!context) return 0;
		context.lineWidth = 8;
		context.strokeStyle = 'grey';
		return window.setInterval(() => {
			context.clearRect(0, 0, 50, 50);
			context.translate(25, 25);
			context.rotate((speed * Math.PI) / 180);
			context.translate(-25, -25);
			context.beginPath();
			context.arc(25, 25, 21, 0, 1.3 * Math.PI);
			context.stroke();
		}, 30);
	},

	/** Calls back once when the element is no longer in the page. Moving it within the page doesn't count. */
	onRemoveHTMLElement(element: Element, onDetachCallback: () => void): void {
		const observer = new MutationObserver(() => {
			if (element.isConnected) return;
			observer.disconnect();
			onDetachCallback();
		});
		observer.observe(document, { childList: true, subtree: true });
	},

	/** The node itself or the first below it, depth first, whose member `idName` is `idValue`. */
	findItemWithAttributeRecursive<Node extends { children?: Node[] }>(
		node: Node,
		idName: string,
		idValue: unknown,
	): Node | undefined {
		if (memberOf(node, idName) === idValue) return node;
		for (const child of node.children ?? []) {
			const found = elements.findItemWithAttributeRecursive(child, idName, idValue);
			if (found) return found;
		}
		return undefined;
	},

	/** The place of the child whose member `idName` is `idValue`, or -1. */
	findIndexInParentByAttribute(node: { children?: object[] }, idName: string, idValue: unknown): number {
		return node.children?.findIndex((child) => memberOf(child, idName) === idValue) ?? -1;
	},
};

function memberOf(node: object, name: string): unknown {
	return (node as Record<string, unknown>)[name];
}
