// A conveyor belt: iron plates that run along the mesh's x axis, with arrows that say where to.
value colour _Color 0.2 0.2 0.23 1
value colour _ArrowColor 0.95 0.55 0.16 1
value vector _MainTexOffset 0 0  // how far it has run, in units; looks the same after 2

[surface]
void paint(inout Surface s) {
    float along = s.shapePlace.x - _MainTexOffset.x;
    float plate = abs(fract(along * 2.0) - 0.5) * 2.0;
    float arrow = abs(fract((along + abs(s.shapePlace.z) * 0.8) * 0.5) - 0.5) * 2.0;
    float isArrow = smoothstep(0.2, 0.17, arrow) * step(abs(s.shapePlace.z), 0.62) * step(0.5, s.normal.y);
    s.colour = mix(_Color.rgb, _ArrowColor.rgb, isArrow) * s.paint.rgb * mix(1.0, 0.3, smoothstep(0.86, 0.93, plate));
    s.glow = _ArrowColor.rgb * isArrow * 0.25;
    s.shine = 0.4;
    s.roughness = 0.45;
}
