/** Bare copies of what the client has built, to compare with. */

/** Makes the same element once more, with all that is in it. */
export function copier(node: Node): () => Node {
	if (!(node instanceof Element)) return () => document.createTextNode(node.nodeValue!);
	const attributes = Array.from(node.attributes, ({ name, value }) => [name, value]);
	const children = Array.from(node.childNodes, copier);
	return () => {
		const element = document.createElement(node.localName);
		for (const [name, value] of attributes) element.setAttribute(name, value);
		for (const child of children) element.append(child());
		return element;
	};
}
