/** The product's display name: the integrator's, or our own. */
export function getProductName(): string {
	return window.brandProductName || 'Vexa';
}
